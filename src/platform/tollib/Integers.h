#pragma once
#include <cstddef>
#include <unordered_map>
#include <utility>
#include <vector>

// Collections of whole numbers. Capacities are hints. All copy by value; a bad index reads 0.

class TMacSetOfIntegers {                           // ascending, no repeats
public:
    explicit TMacSetOfIntegers(int capacity = 100);
    void Add(int value);
    void Delete(int i);
    void Clear() { FValues.clear(); }
    bool Contains(int value) const { return IndexOf(value) >= 0; }
    int IndexOf(int value) const;
    bool GetIsEmpty() const { return FValues.empty(); }
    int GetCount() const { return static_cast<int>(FValues.size()); }
    int GetValues(int i) const { return i >= 0 && i < GetCount() ? FValues[static_cast<size_t>(i)] : 0; }
    auto begin() const { return FValues.begin(); }
    auto end() const { return FValues.end(); }

private:
    std::vector<int> FValues;
};

class TMacListOfIntegers {                          // in the order of adding, repeats allowed
public:
    explicit TMacListOfIntegers(int capacity = 100);
    void Add(int value) { FValues.push_back(value); }
    void Delete(int i);
    void Clear() { FValues.clear(); }
    bool Contains(int value) const { return IndexOf(value) >= 0; }
    int IndexOf(int value) const;
    bool GetIsEmpty() const { return FValues.empty(); }
    int GetCount() const { return static_cast<int>(FValues.size()); }
    int GetValues(int i) const { return i >= 0 && i < GetCount() ? FValues[static_cast<size_t>(i)] : 0; }
    auto begin() const { return FValues.begin(); }
    auto end() const { return FValues.end(); }

private:
    std::vector<int> FValues;
};

class TMacSetOfCoords {                             // ascending pairs
public:
    explicit TMacSetOfCoords(int capacity = 100);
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
    explicit TMacIndex(int capacity = 100);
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
    int GetLow() const { return FLow; }
    int GetHigh() const { return FHigh; }

private:
    int FLow, FHigh;
    std::vector<bool> FBits;
};
