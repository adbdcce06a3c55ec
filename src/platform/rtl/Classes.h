#pragma once
#include <mutex>
#include <string_view>
#include <vector>

#include "rtl/AnsiString.h"

// A class's name and its parent, asked at run time.
struct TClass {
    const char* Name;
    const TClass* Parent;
};

// States a class's name and parent; stands first in the class.
#define RTL_CLASS(Name_, Parent_)                                       \
public:                                                                 \
    static constexpr TClass Class{#Name_, &Parent_::Class};             \
    const TClass& ClassInfo() const override { return Class; }

class TObject {
public:
    static constexpr TClass Class{"TObject", nullptr};

    TObject() = default;
    TObject(const TObject&) = default;
    TObject& operator=(const TObject&) = default;
    virtual ~TObject() = default;
    virtual const TClass& ClassInfo() const { return Class; }
};

// Does the object's class or an ancestor bear this name? False for null.
inline namespace rtl {
bool IsNameOfObjectParentClass(const TObject* object, const AnsiString& name, bool ignoreCase);
}

// Owned components are freed with their owner, last to first. Without an owner it belongs to its maker.
class TComponent : public TObject {
    RTL_CLASS(TComponent, TObject)
    explicit TComponent(TComponent* owner);
    TComponent(const TComponent&) = delete;
    TComponent& operator=(const TComponent&) = delete;
    ~TComponent() override;

    const AnsiString& GetName() const { return FName; }
    void SetName(const AnsiString& name) { FName = name; }
    TComponent* GetOwner() const { return FOwner; }
    int GetComponentCount() const { return static_cast<int>(FComponents.size()); }
    TComponent* GetComponents(int i) const;         // in the order of creation; EIndex outside the range
    TComponent* FindComponent(const AnsiString& name) const;   // null when missing

protected:
    void DestroyComponents();

private:
    AnsiString FName;
    TComponent* FOwner;
    std::vector<TComponent*> FComponents;
};

// A component that only holds others, and no window.
class TDataModule : public TComponent {
    RTL_CLASS(TDataModule, TComponent)
    using TComponent::TComponent;
};

// The holder may enter again; one leave per enter.
class TCriticalSection : public TObject {
    RTL_CLASS(TCriticalSection, TObject)
    void Enter() { FMutex.lock(); }
    void Leave() { FMutex.unlock(); }

    // Holds the section for one scope.
    class TGuard {
    public:
        explicit TGuard(TCriticalSection& section) : FSection(section) { FSection.Enter(); }
        ~TGuard() { FSection.Leave(); }
        TGuard(const TGuard&) = delete;
        TGuard& operator=(const TGuard&) = delete;

    private:
        TCriticalSection& FSection;
    };

private:
    std::recursive_mutex FMutex;
};

// Pointers that it does not own, for lists that hosts see. Elsewhere use std::vector. A bad index raises EIndex.
class TList : public TObject {
    RTL_CLASS(TList, TObject)
    int Add(void* item);
    void Insert(int i, void* item);
    void Delete(int i);
    void Clear() { FItems.clear(); }
    int GetCount() const { return static_cast<int>(FItems.size()); }
    int IndexOf(const void* item) const;            // -1 when missing
    void*& operator[](int i);
    void* operator[](int i) const;

private:
    std::vector<void*> FItems;
};

// Lines of text. A bad index raises EIndex.
class TStringList : public TObject {
    RTL_CLASS(TStringList, TObject)
    int Add(const AnsiString& line);
    void Insert(int i, const AnsiString& line);
    void Delete(int i);
    void Clear() { FLines.clear(); }
    void Assign(const TStringList& other) { FLines = other.FLines; }
    int GetCount() const { return static_cast<int>(FLines.size()); }
    AnsiString& operator[](int i);
    const AnsiString& operator[](int i) const;

    AnsiString GetText() const;                     // CR LF behind each line
    void SetText(const AnsiString& text);           // CR LF, LF or CR end a line

    AnsiString GetName(int i) const;                // the two sides of the first "="
    AnsiString GetValue(int i) const;

    int IndexOf(const AnsiString& line) const;      // by AnsiCompareText, as Sort and Find; -1 when missing
    void Sort();
    bool Find(const AnsiString& line, int& place) const;   // wants a sorted list; place: where it stands or belongs

    // Splits at the delimiter and at runs of blanks and control characters; double quotes hold a text together.
    void SetDelimiter(unsigned char delimiter) { FDelimiter = delimiter; }
    void SetDelimitedText(const AnsiString& text);
    AnsiString GetDelimitedText() const;

    auto begin() const { return FLines.begin(); }
    auto end() const { return FLines.end(); }

private:
    std::vector<AnsiString> FLines;
    unsigned char FDelimiter = ',';
};

using TStrings = TStringList;
