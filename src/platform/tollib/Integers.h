#pragma once
#include <cstddef>
#include <unordered_map>
#include <utility>
#include <vector>

// Collections of whole numbers. They grow as needed, whatever capacity is asked for. All copy by value; a bad index reads 0.

class TMacIntegers {                                // what set and list have in common
public:
    void Delete(int i);
    void Clear() { FValues.clear(); }
    bool GetIsEmpty() const { return FValues.empty(); }
    int GetCount() const { return static_cast<int>(FValues.size()); }
    int GetValues(int i) const { return i >= 0 && i < GetCount() ? FValues[static_cast<size_t>(i)] : 0; }
    auto begin() const { return FValues.begin(); }
    auto end() const { return FValues.end(); }

protected:
    std::vector<int> FValues;
};

class TMacSetOfIntegers : public TMacIntegers {     // ascending, no repeats
public:
    explicit TMacSetOfIntegers(int = 100) {}
    void Add(int value);
    int IndexOf(int value) const;
    bool Contains(int value) const { return IndexOf(value) >= 0; }
};

class TMacListOfIntegers : public TMacIntegers {    // in the order of adding, repeats allowed
public:
    explicit TMacListOfIntegers(int = 100) {}
    void Add(int value) { FValues.push_back(value); }
    int IndexOf(int value) const;
    bool Contains(int value) const { return IndexOf(value) >= 0; }
};

class TMacSetOfCoords {                             // ascending pairs
public:
    explicit TMacSetOfCoords(int = 100) {}
    void Add(int a, int b);
    void Clear() { FPairs.clear(); }
    int GetCount() const { return static_cast<int>(FPairs.size()); }
    bool GetValues(int i, int& a, int& b) const;    // false past the end

private:
    std::vector<std::pair<int, int>> FPairs;
};

// A value for each key; a known key gets the new value. Pointers are not owned.
// The places follow the order of adding, but a deleted entry's place goes to the last one.
template <class T>
class TMacIndex {
public:
    explicit TMacIndex(int = 100) {}
    void Add(int key, T value);
    bool Contains(int key, T* value = nullptr) const;
    void Delete(int key);
    int GetCount() const { return static_cast<int>(FItems.size()); }
    bool GetValues(int i, int& key, T& value) const;
    void Clear();

private:
    std::vector<std::pair<int, T>> FItems;
    std::unordered_map<int, size_t> FPlaces;
};
using TMacIntegerIndex = TMacIndex<int>;
using TMacPointerIndex = TMacIndex<void*>;

class TMacSet {                                     // of the values low to high, both included; others are ignored
public:
    TMacSet(int low, int high);
    void IncludeValue(int value);
    void ExcludeValue(int value);
    bool ContainsValue(int value) const
    {
        return value >= FLow && value <= FHigh && FBits[static_cast<size_t>(value - FLow)];
    }
    void Clear();
    bool IsEmpty() const;
    bool IsEqual(const TMacSet& other) const;
    void CopyValues(const TMacSet& other);

private:
    int FLow, FHigh;
    std::vector<bool> FBits;
};
