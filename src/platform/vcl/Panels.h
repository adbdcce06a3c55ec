#pragma once
#include "vcl/Controls.h"

class QPainter;
class QRect;

enum TBevelCut { bvNone, bvLowered, bvRaised };

// A flat area for controls, with a text of its own when it has one.
class TSLVPanel : public TWinControl {
    RTL_CLASS(TSLVPanel, TWinControl)
    TSLVPanel(TComponent* owner, TWinControl* parent);
    void SetAlignment(TAlignment alignment);        // of the text; in the middle at first
    TBevelCut GetBevel() const { return FBevel; }
    void SetBevel(TBevelCut bevel, unsigned edges = akLeft | akTop | akRight | akBottom);
    int GetBorderWidth() const { return FBorderWidth; }
    void SetBorderWidth(int width);                 // free room round aligned controls
    int GetRoundedCorner() const { return FRoundedCorner; }
    void SetRoundedCorner(int radius);

protected:
    TPlace GetRoom() const override;

private:
    void Draw(QPainter& painter, const QRect& place) const;

    TAlignment FAlignment = taCenter;
    TBevelCut FBevel = bvNone;
    unsigned FEdges = 0;
    int FBorderWidth = 0, FRoundedCorner = 0;
};

// The filter panel above the lists of the host programs: a panel whose buttons share one picture list.
class TMAdvFilterPanel : public TSLVPanel {
    RTL_CLASS(TMAdvFilterPanel, TSLVPanel)
    using TSLVPanel::TSLVPanel;
    TMPicList* GetPictureList() const { return FPictures; }
    void SetPictureList(TMPicList* pictures) { FPictures = pictures; }   // not owned

private:
    TMPicList* FPictures = nullptr;
};

class TGroupBox : public TWinControl {
    RTL_CLASS(TGroupBox, TWinControl)
    TGroupBox(TComponent* owner, TWinControl* parent);
    void SetText(const AnsiString& text) override;
};

// Shows a part of what is on it, with scroll bars.
class TScrollBox : public TWinControl {
    RTL_CLASS(TScrollBox, TWinControl)
    TScrollBox(TComponent* owner, TWinControl* parent);

protected:
    void Realigned() override;
    QWidget* Inside() const override;
};

class TPageControl;

// One page. Its text stands on the tab.
class TTabSheet : public TWinControl {
    RTL_CLASS(TTabSheet, TWinControl)
    TTabSheet(TComponent* owner, TPageControl* pages);
    ~TTabSheet() override;
    TPageControl* GetPageControl() const;
    void SetText(const AnsiString& text) override;
    bool GetTabVisible() const { return FTabVisible; }
    void SetTabVisible(bool visible);

private:
    bool FTabVisible = true;
};

class TPageControl : public TWinControl {
    RTL_CLASS(TPageControl, TWinControl)
    TPageControl(TComponent* owner, TWinControl* parent);
    TTabSheet* GetActivePage() const { return FActivePage; }   // at first the one that was made first
    void SetActivePage(TTabSheet* page);

protected:
    void Resized() override;
    TPlace GetRoom() const override;

private:
    friend class TTabSheet;
    void ShowTabs();
    std::vector<TTabSheet*> Pages() const;

    TTabSheet* FActivePage = nullptr;
};
