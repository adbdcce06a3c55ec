#include "tollib/Integers.h"

#include <algorithm>
#include <tuple>

namespace {

// Where the value stands or belongs in an ascending row. Callers mostly add in ascending order.
template <class T>
auto PlaceOf(T& items, const typename T::value_type& value)
{
    return items.empty() || items.back() < value ? items.end() : std::lower_bound(items.begin(), items.end(), value);
}

template <class T>
void AddOnce(std::vector<T>& items, const T& value)
{
    const auto place = PlaceOf(items, value);
    if (place == items.end() || *place != value)
        items.insert(place, value);
}

}

void TMacIntegers::Delete(int i)
{
    if (i >= 0 && i < GetCount())
        FValues.erase(FValues.begin() + i);
}

void TMacSetOfIntegers::Add(int value) { AddOnce(FValues, value); }

int TMacSetOfIntegers::IndexOf(int value) const
{
    const auto place = PlaceOf(FValues, value);
    return place != FValues.end() && *place == value ? static_cast<int>(place - FValues.begin()) : -1;
}

int TMacListOfIntegers::IndexOf(int value) const
{
    const auto place = std::find(FValues.begin(), FValues.end(), value);
    return place != FValues.end() ? static_cast<int>(place - FValues.begin()) : -1;
}

void TMacSetOfCoords::Add(int a, int b) { AddOnce(FPairs, {a, b}); }

bool TMacSetOfCoords::GetValues(int i, int& a, int& b) const
{
    const bool there = i >= 0 && i < GetCount();
    std::tie(a, b) = there ? FPairs[static_cast<size_t>(i)] : std::pair(0, 0);
    return there;
}

template <class T>
void TMacIndex<T>::Add(int key, T value)
{
    const auto [place, added] = FPlaces.try_emplace(key, FItems.size());
    if (added)
        FItems.emplace_back(key, value);
    else
        FItems[place->second].second = value;
}

template <class T>
bool TMacIndex<T>::Contains(int key, T* value) const
{
    const auto place = FPlaces.find(key);
    if (place != FPlaces.end() && value)
        *value = FItems[place->second].second;
    return place != FPlaces.end();
}

template <class T>
void TMacIndex<T>::Delete(int key)
{
    const auto place = FPlaces.find(key);
    if (place == FPlaces.end())
        return;
    FItems[place->second] = FItems.back();
    FPlaces[FItems.back().first] = place->second;
    FItems.pop_back();
    FPlaces.erase(place);
}

template <class T>
void TMacIndex<T>::Clear()
{
    FItems.clear();
    FPlaces.clear();
}

template <class T>
bool TMacIndex<T>::GetValues(int i, int& key, T& value) const
{
    const bool there = i >= 0 && i < GetCount();
    std::tie(key, value) = there ? FItems[static_cast<size_t>(i)] : std::pair<int, T>();
    return there;
}

template class TMacIndex<int>;
template class TMacIndex<void*>;

TMacSet::TMacSet(int low, int high)
    : FLow(low), FHigh(high), FBits(high < low ? 0 : static_cast<size_t>(static_cast<long long>(high) - low + 1))
{
}

void TMacSet::IncludeValue(int value)
{
    if (value >= FLow && value <= FHigh)
        FBits[static_cast<size_t>(value - FLow)] = true;
}

void TMacSet::ExcludeValue(int value)
{
    if (ContainsValue(value))
        FBits[static_cast<size_t>(value - FLow)] = false;
}

void TMacSet::Clear() { std::fill(FBits.begin(), FBits.end(), false); }

bool TMacSet::IsEmpty() const { return std::find(FBits.begin(), FBits.end(), true) == FBits.end(); }

bool TMacSet::IsEqual(const TMacSet& other) const
{
    for (int value = std::min(FLow, other.FLow); value <= std::max(FHigh, other.FHigh); value++)
        if (ContainsValue(value) != other.ContainsValue(value))
            return false;
    return true;
}

void TMacSet::CopyValues(const TMacSet& other)
{
    for (int value = FLow; value <= FHigh; value++)
        FBits[static_cast<size_t>(value - FLow)] = other.ContainsValue(value);
}
