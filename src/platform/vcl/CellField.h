// The field in which one value is edited: by typing, with up and down buttons, or from a list.
#pragma once
#include <QToolButton>
#include <QWheelEvent>

#include "vcl/DropList.h"
#include "vcl/Grid.h"
#include "vcl/Typing.h"

inline namespace vcl {

class TCellField : public QWidget {
public:
    explicit TCellField(QWidget* parent);

    void SetStyle(TMEditStyle style, bool typing);
    void SetText(const QString& text);              // not as if it was typed
    QString GetText() const { return FLine.text(); }
    bool GetTyped() const { return FLine.isModified(); }
    bool GetListOpen() const;
    // Hands over what was typed, if anything. A refused text counts as typed still, so it can't be lost unseen.
    void Accept(const std::function<void(const AnsiString& text)>& accept);
    void Discard() { FLine.setModified(false); }    // the text counts as typed no more
    QLineEdit& GetLine() { return FLine; }
    QWidget& GetEditWidget();                       // the part that takes the keys

    std::function<void(bool down)> OnSpin;
    std::function<void(TStringList& list, int& rows)> OnGetList;
    std::function<void(const QString& text, int index)> OnChoose;

    std::function<void()> OnFirstSeen;              // the last moment to fill it

protected:
    void resizeEvent(QResizeEvent*) override { Arrange(); }
    void showEvent(QShowEvent*) override;
    void paintEvent(QPaintEvent*) override;

private:
    class TLine : public TTypedLine {
        using TTypedLine::TTypedLine;
        void keyPressEvent(QKeyEvent* event) override;
        void focusInEvent(QFocusEvent* event) override { TTypedLine::focusInEvent(event), parentWidget()->update(); }
        void focusOutEvent(QFocusEvent* event) override { TTypedLine::focusOutEvent(event), parentWidget()->update(); }
    };
    class TList : public TDropList {
    public:
        explicit TList(TCellField& field) : TDropList(&field), FField(field) {}
        void showPopup() override;

    private:
        void keyPressEvent(QKeyEvent* event) override;
        void wheelEvent(QWheelEvent* event) override { event->ignore(); }
        TCellField& FField;
    };
    class TArrow : public QToolButton {
        using QToolButton::QToolButton;
        void hideEvent(QHideEvent*) override { setDown(false); }    // hidden while pressed, it would repeat for ever
    };
    void Arrange();

    TLine FLine;
    TList FList;
    TArrow FUp, FDown;
    TMEditStyle FStyle = mesEdit;
};

}    // namespace vcl
