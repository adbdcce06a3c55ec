#include "rtl/Classes.h"

#include <algorithm>

#include "rtl/Exceptions.h"

namespace {

template <class T>
size_t Checked(int i, const std::vector<T>& items, size_t extra = 0)
{
    if (i < 0 || static_cast<size_t>(i) >= items.size() + extra)
        throw EIndex(AnsiString("Indeks poza zakresem listy: ") + ToText(i));
    return static_cast<size_t>(i);
}

}

bool rtl::IsNameOfObjectParentClass(const TObject* object, const AnsiString& name, bool ignoreCase)
{
    for (const TClass* c = object ? &object->ClassInfo() : nullptr; c; c = c->Parent)
        if (ignoreCase ? AnsiCompareText(c->Name, name) == 0 : name == c->Name)
            return true;
    return false;
}

TComponent::TComponent(TComponent* owner) : FOwner(owner)
{
    if (FOwner)
        FOwner->FComponents.push_back(this);
}

TComponent::~TComponent()
{
    DestroyComponents();
    if (FOwner)
        std::erase(FOwner->FComponents, this);
}

void TComponent::DestroyComponents()
{
    while (!FComponents.empty())
        delete FComponents.back();      // takes itself off the list
}

TComponent* TComponent::GetComponents(int i) const { return FComponents[Checked(i, FComponents)]; }

TComponent* TComponent::FindComponent(const AnsiString& name) const
{
    for (TComponent* c : FComponents)
        if (AnsiCompareText(c->FName, name) == 0)
            return c;
    return nullptr;
}

int TList::Add(void* item)
{
    FItems.push_back(item);
    return GetCount() - 1;
}

void TList::Insert(int i, void* item) { FItems.insert(FItems.begin() + static_cast<long>(Checked(i, FItems, 1)), item); }

void TList::Delete(int i) { FItems.erase(FItems.begin() + static_cast<long>(Checked(i, FItems))); }

int TList::IndexOf(const void* item) const
{
    const auto place = std::find(FItems.begin(), FItems.end(), item);
    return place == FItems.end() ? -1 : static_cast<int>(place - FItems.begin());
}

void*& TList::operator[](int i) { return FItems[Checked(i, FItems)]; }

void* TList::operator[](int i) const { return FItems[Checked(i, FItems)]; }

int TStringList::Add(const AnsiString& line)
{
    FLines.push_back(line);
    return GetCount() - 1;
}

void TStringList::Insert(int i, const AnsiString& line)
{
    FLines.insert(FLines.begin() + static_cast<long>(Checked(i, FLines, 1)), line);
}

void TStringList::Delete(int i) { FLines.erase(FLines.begin() + static_cast<long>(Checked(i, FLines))); }

AnsiString& TStringList::operator[](int i) { return FLines[Checked(i, FLines)]; }

const AnsiString& TStringList::operator[](int i) const { return FLines[Checked(i, FLines)]; }

AnsiString TStringList::GetText() const
{
    AnsiString text;
    for (const AnsiString& line : FLines)
        text += line + "\r\n";
    return text;
}

void TStringList::SetText(const AnsiString& text)
{
    FLines.clear();
    const std::string& bytes = text.Bytes();
    for (size_t begin = 0; begin < bytes.size();) {
        const size_t end = std::min(bytes.find_first_of("\r\n", begin), bytes.size());
        FLines.push_back(AnsiString::FromBytes(bytes.substr(begin, end - begin)));
        begin = end + (bytes.compare(end, 2, "\r\n") == 0 ? 2 : 1);
    }
}

AnsiString TStringList::GetName(int i) const
{
    const AnsiString& line = (*this)[i];
    return line.Substring(0, std::max(line.Find("="), 0));
}

AnsiString TStringList::GetValue(int i) const
{
    const AnsiString& line = (*this)[i];
    const int place = line.Find("=");
    return place < 0 ? AnsiString() : line.Substring(place + 1);
}

int TStringList::IndexOf(const AnsiString& line) const
{
    for (int i = 0; i < GetCount(); i++)
        if (AnsiCompareText(FLines[static_cast<size_t>(i)], line) == 0)
            return i;
    return -1;
}

static bool Before(const AnsiString& a, const AnsiString& b) { return AnsiCompareText(a, b) < 0; }

void TStringList::Sort() { std::stable_sort(FLines.begin(), FLines.end(), Before); }

bool TStringList::Find(const AnsiString& line, int& place) const
{
    const auto found = std::lower_bound(FLines.begin(), FLines.end(), line, Before);
    place = static_cast<int>(found - FLines.begin());
    return found != FLines.end() && AnsiCompareText(*found, line) == 0;
}

void TStringList::SetDelimitedText(const AnsiString& text)
{
    FLines.clear();
    const int end = text.Length();
    const auto skipBlanks = [&](int& i) {
        while (i < end && text[i] <= ' ' && text[i] != FDelimiter)
            i++;
    };
    int i = 0;
    skipBlanks(i);
    while (i < end) {
        std::string word;
        if (text[i] == '"') {
            for (i++; i < end && (text[i] != '"' || text[i + 1] == '"'); i++) {
                word += static_cast<char>(text[i]);
                i += text[i] == '"';
            }
            i++;
        } else {
            for (; i < end && text[i] > ' ' && text[i] != FDelimiter; i++)
                word += static_cast<char>(text[i]);
        }
        FLines.push_back(AnsiString::FromBytes(std::move(word)));
        skipBlanks(i);
        if (i < end && text[i] == FDelimiter) {
            skipBlanks(++i);
            if (i >= end)
                FLines.emplace_back();      // a delimiter at the end opens an empty entry
        }
    }
}

AnsiString TStringList::GetDelimitedText() const
{
    AnsiString text;
    for (size_t i = 0; i < FLines.size(); i++) {
        const std::string& line = FLines[i].Bytes();
        const bool plain = !line.empty() && std::none_of(line.begin(), line.end(), [&](char c) {
            const auto byte = static_cast<unsigned char>(c);
            return byte <= ' ' || byte == '"' || byte == FDelimiter;
        });
        if (i > 0)
            text += AnsiString::OfChar(FDelimiter);
        text += plain ? FLines[i] : AnsiString("\"") + Replace(FLines[i], "\"", "\"\"") + "\"";
    }
    return text;
}
