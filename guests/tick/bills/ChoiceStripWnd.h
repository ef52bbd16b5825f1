// A strip above a view of rates or deals: behind each label the customer chooses one of several buttons. What has no
// room in a row goes on in the next one. It wears the colors of its main window and the font of its pane.
#pragma once

#include "resources/colors/Schemes.h"
#include "ui/Controls.h"

class CTickModeData;

class CChoiceStripWnd : public CWnd
{
public:
    struct Group {
        TextId label;
        TextId firstChoice; // the texts of the others follow, as their ids do
        int count;
    };
    CChoiceStripWnd(int firstButton, std::vector<Group> groups);
    ~CChoiceStripWnd() override;

    int GetChoice(int group = 0) const { return choices_[group]; } // -1: none
    void ShowChoice(int choice, int group = 0);                    // tells nobody
    virtual int Layout(int width);                                 // answers with the height that it needs

    bool PreTranslateMessage(const Msg& msg) override; // the Tab key goes on to the next choice

protected:
    virtual void OnChosen(int group) = 0;       // by the customer
    int PlaceChoices(int top, int width) const; // answers with the end of the last row
    const CTickModeData& GetSettings() const;
    virtual color::Slot GetTextColor() const;

    bool OnCreate() override;
    void OnEraseBkgnd(CDC& dc) override;

private:
    void OnColorsChanged();
    void OnButton(int button);
    int GetFirstButton(int group) const;

    const int firstId_;
    const std::vector<Group> groups_;
    std::vector<int> choices_;
    std::vector<std::unique_ptr<CStatic>> labels_; // of each group
    std::vector<std::unique_ptr<CButton>> buttons_;
};
