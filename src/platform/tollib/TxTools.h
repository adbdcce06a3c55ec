#pragma once
#include <atomic>
#include <functional>

#include "rtl/Classes.h"

// Works on one text. Positions count from 0, "not found" is -1. The flag of a search means: any letter case.
class TxTools {
public:
    explicit TxTools(const AnsiString& text) : FText(text) {}
    const AnsiString& GetText() const { return FText; }

    int FindStr(const AnsiString& text, bool anyCase, int from = 0) const;      // the empty text is never found
    bool ContainsStr(const AnsiString& text, bool anyCase) const { return FindStr(text, anyCase) >= 0; }
    int FindChar(unsigned char c, int from = 0) const;
    int FindAnyChar(const AnsiString& chars, int from = 0) const;
    int FindAnyOtherChar(const AnsiString& chars, int from = 0) const;
    bool ContainsAnyChar(const AnsiString& chars) const { return FindAnyChar(chars) >= 0; }
    bool ContainsAnyOtherChar(const AnsiString& chars) const { return FindAnyOtherChar(chars) >= 0; }

    int Compare(const AnsiString& text, bool anyCase) const;
    int NCompare(const AnsiString& word, int n, bool anyCase) const;            // 0 only when n characters are there and equal
    int NCompareFrom(int place, const AnsiString& word, int n, bool anyCase) const;

    // These change the text in place.
    void DelChars(unsigned char c);
    void DelAnyChar(const AnsiString& chars);
    void DelAnyOtherChar(const AnsiString& chars);
    void DelCharsFrom(int from, int count);
    void InsChar(int place, unsigned char c);
    void PadLeft(unsigned char c, int length, int = 0);                         // never shortens
    void PadRight(unsigned char c, int length);
    void Str2Str(const AnsiString& from, const AnsiString& to, bool anyCase);   // never searches what was put in

    AnsiString ExtractFrom(int from, int count) const;                          // deletes nothing
    AnsiString SelectWord(int index, unsigned char separator) const;            // empty words count; a missing one is empty
    void ParseLineFields(TStringList& list, unsigned char separator) const;
    AnsiString NoPl() const;                                                    // plain letters in place of the Polish ones

    // SQL text literal in the style DBLiterals; -1 no limit. With a connection at hand ask its Literal instead.
    AnsiString ToDBField(int limit) const;
    AnsiString ToDBField(int limit, int style) const;
    static std::atomic<int> DBLiterals;    // 1 and 3 double the apostrophe, 2 the backslash too

    // 1 OK, 2 cancel, 6 yes, 7 no. Flags as in MessageBoxFlags.
    static int MsgBox(const AnsiString& text, const AnsiString& caption, int flags);
    static int MsgBoxWithoutWindow(const AnsiString& text, const AnsiString& caption, int flags);   // on the error stream
    static int DefaultAnswer(int flags);            // that of the default button
    static std::function<void(int& result, const AnsiString& text, const AnsiString& caption, int flags)> OnMsgBox;

private:
    AnsiString FText;
};

enum MessageBoxFlags {
    MB_OK = 0, MB_OKCANCEL = 1, MB_ABORTRETRYIGNORE = 2, MB_YESNOCANCEL = 3, MB_YESNO = 4, MB_RETRYCANCEL = 5,
    MB_CANCELTRYCONTINUE = 6,
    MB_ICONSTOP = 0x10, MB_ICONQUESTION = 0x20, MB_ICONEXCLAMATION = 0x30, MB_ICONINFORMATION = 0x40,
    MB_DEFBUTTON2 = 0x100, MB_DEFBUTTON3 = 0x200,
};
enum MessageBoxAnswer {
    IDOK = 1, IDCANCEL = 2, IDABORT = 3, IDRETRY = 4, IDIGNORE = 5, IDYES = 6, IDNO = 7, IDCONTINUE = 11
};
