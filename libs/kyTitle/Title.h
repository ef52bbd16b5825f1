// Columns of quote tables. A title set names a table's columns; each column shows up to three quote fields, which take
// turns. Sets whose id begins with "_" come with the program; a customer may change them like his own.
#pragma once

#include "core/Damage.h"
#include "core/Xml.h"

#include <array>
#include <memory>

// Numbers of the fields that a column shows; below 1 there is none.
struct KYTitleField {
    std::array<int, 3> values = {-1, -1, -1};
    friend bool operator==(const KYTitleField&, const KYTitleField&) = default;
};

class CKYTitle
{
public:
    CKYTitle() = default;
    CKYTitle(CString id, CString name, int cycleTime, const CString& fields);

    const CString& GetID() const { return id_; }
    const CString& GetName() const { return name_; }
    CString GetDispName() const { return name_.empty() ? id_ : name_; }
    bool IsSystemTitle() const { return id_.starts_with('_'); }
    int GetCycleTime() const { return cycleTime_; } // seconds

    int GetCount() const { return static_cast<int>(fields_.size()); }
    bool GetTitleField(int index, KYTitleField& field) const;

    // "2,48,78/79": columns with their fields.
    CString GetFieldList() const;
    void ChangeTitleField(const CString& fields);

    friend bool operator==(const CKYTitle&, const CKYTitle&) = default;

private:
    CString id_;
    CString name_;
    int cycleTime_ = 10;
    std::vector<KYTitleField> fields_;
};

// Quote fields have numbers from 1 to this one; a table's own columns begin behind it.
inline constexpr int kQuoteFieldCount = 999;

class CWnd;

class CKYTitleMgr
{
public:
    // The sets of this customer, who needs no folder yet. Update reads them again.
    bool Init(const CString& userDataFolder);
    void Update();
    FileTrouble TakeFileTrouble() { return std::exchange(trouble_, FileTrouble::None); } // since it was last asked

    // A set never changes: who holds one keeps it as it was. Empty when there is none.
    int GetCount() const { return static_cast<int>(titles_.size()); }
    std::shared_ptr<const CKYTitle> GetTitle(int index) const;
    std::shared_ptr<const CKYTitle> GetTitle(const CString& id) const;
    std::vector<CKYTitle> GetTitles() const;
    CKYTitle GetDefault() const;
    CKYTitle MakeTitle() const; // a new one with the columns of the default

    bool AddNewTitle(const CString& id, const CString& name, int cycleTime, const CString& fields); // not over one
    void ReplaceTitle(const CKYTitle& title);
    bool SaveTitleList() const;

    int GetFieldCount() const { return kQuoteFieldCount; }
    CString GetFieldName(int field) const;

    // Categories of fields, in the order in which menus show them. Group 0 are the names of symbols, which menus show
    // by themselves.
    void GetFieldGroupNames(std::vector<CString>& names, std::vector<int>& groups) const;
    bool GetFieldGroupContent(int group, std::vector<int>& fields) const;

    // Windows for the customer. They announce what he changed; false: nothing.
    bool DoTitleListUI(CWnd* owner);
    bool DoTitleNewUI(CWnd* owner);
    bool DoTitleEditUI(CWnd* owner, const CString& id);

private:
    struct FieldTable;

    void Take(const CXmlNode& stored);
    void TakeOthersEdits();
    bool Change(const std::vector<CKYTitle>& before, const std::vector<CKYTitle>& edited);

    CString folder_;
    FileTrouble trouble_ = FileTrouble::None;
    std::shared_ptr<const FieldTable> fields_;
    std::vector<std::shared_ptr<const CKYTitle>> titles_;
};
