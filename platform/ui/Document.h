// A document holds what a page shows, a view shows it, and a template makes both together with their frame.
#pragma once

#include "ui/Wnd.h"

class CDC;
class CMDIChildWnd;
class CMDIFrameWnd;
class CMultiDocTemplate;
class CView;

// Lives as long as a view shows it.
class CDocument : public CCmdTarget
{
public:
    virtual bool OnNewDocument();
    // False: nothing was opened, and the document keeps what it held.
    virtual bool OnOpenDocument(const CString& link) = 0;
    // Asked before it closes. False: the user wants to keep it open.
    virtual bool SaveModified() { return true; }
    virtual void DeleteContents() {}

    virtual void SetTitle(const CString& title); // its frames show it
    const CString& GetTitle() const { return title_; }
    const std::vector<CView*>& GetViews() const { return views_; }

private:
    friend class CView;
    friend class CMultiDocTemplate;

    CString title_;
    CMultiDocTemplate* template_ = nullptr;
    std::vector<CView*> views_;
};

class CView : public CWnd
{
public:
    ~CView() override;

    void SetDocument(std::shared_ptr<CDocument> document);
    CDocument* GetDocument() const { return document_.get(); }

    // After the document got its contents, also when it opens others.
    virtual void OnInitialUpdate() { Invalidate(); }
    virtual void OnDraw(CDC&) {}
    // Its frame was brought to the front, or another one was.
    virtual void OnActivateView(bool) {}

protected:
    void OnPaint() override;

private:
    std::shared_ptr<CDocument> document_;
};

// Makes documents of one kind.
class CMultiDocTemplate
{
public:
    template <class Document, class Frame, class View>
    static CMultiDocTemplate Of()
    {
        return CMultiDocTemplate(&Make<CDocument, Document>, &Make<CMDIChildWnd, Frame>, &Make<CView, View>);
    }
    virtual ~CMultiDocTemplate() = default;

    // In a new frame of its own; an empty link makes a new document. Null, and nothing is left, when that fails.
    virtual CDocument* OpenDocumentFile(CMDIFrameWnd& owner, const CString& link);

protected:
    template <class Base, class T>
    static std::unique_ptr<Base> Make()
    {
        return std::make_unique<T>();
    }
    using DocumentMaker = std::unique_ptr<CDocument> (*)();
    using FrameMaker = std::unique_ptr<CMDIChildWnd> (*)();
    using ViewMaker = std::unique_ptr<CView> (*)();

    CMultiDocTemplate(DocumentMaker document, FrameMaker frame, ViewMaker view)
        : makeDocument_(document), makeFrame_(frame), makeView_(view)
    {
    }
    // The frame with the document's view, not yet in front.
    virtual CMDIChildWnd* CreateNewFrame(CMDIFrameWnd& owner, std::shared_ptr<CDocument> document);
    virtual void SetDefaultTitle(CDocument&) {}

private:
    DocumentMaker makeDocument_;
    FrameMaker makeFrame_;
    ViewMaker makeView_;
};
