#include "tollib/Integers.h"

#include "wsparcie/wsparcie.h"

TEST(Integers, SetIsAscendingAndListKeepsItsOrder)
{
    TMacSetOfIntegers set(0);
    TMacListOfIntegers list;
    for (const int value : {5, -1, 7, 5, 3}) {
        set.Add(value);
        list.Add(value);
    }
    EXPECT_EQ(std::vector<int>({-1, 3, 5, 7}), std::vector<int>(set.begin(), set.end()));
    EXPECT_EQ(std::vector<int>({5, -1, 7, 5, 3}), std::vector<int>(list.begin(), list.end()));
    EXPECT_EQ(2, set.IndexOf(5));
    EXPECT_EQ(0, list.IndexOf(5));
    EXPECT_FALSE(set.Contains(4));

    TMacSetOfIntegers copy = set;
    set.Delete(0);
    set.Delete(99);
    EXPECT_EQ(3, set.GetCount());
    EXPECT_EQ(3, set.GetValues(0));
    EXPECT_EQ(0, set.GetValues(-1) + set.GetValues(3));
    EXPECT_EQ(4, copy.GetCount());
}

TEST(Integers, PairsAndIndexes)
{
    TMacSetOfCoords coords;
    coords.Add(2, 1);
    coords.Add(1, 9);
    coords.Add(2, 1);
    int a = 0, b = 0;
    EXPECT_TRUE(coords.GetValues(0, a, b));
    EXPECT_EQ(std::pair(1, 9), std::pair(a, b));
    EXPECT_FALSE(coords.GetValues(2, a, b));

    TMacIntegerIndex index;
    index.Add(30, 1);
    index.Add(10, 2);
    index.Add(30, 3);
    EXPECT_EQ(2, index.GetCount());
    EXPECT_TRUE(index.Contains(30, &a));
    EXPECT_EQ(3, a);
    index.Delete(30);
    EXPECT_FALSE(index.Contains(30));

    TMacPointerIndex pointers;
    pointers.Add(5, &a);
    void* found = nullptr;
    EXPECT_TRUE(pointers.Contains(5, &found));
    EXPECT_EQ(&a, found);
}

TEST(Integers, SetOfARangeIgnoresOtherValues)
{
    TMacSet rights(0, 643), other(10, 700);
    for (const int value : {0, 643, 644, -1})
        rights.IncludeValue(value);
    EXPECT_TRUE(rights.ContainsValue(0) && rights.ContainsValue(643));
    EXPECT_FALSE(rights.ContainsValue(644) || rights.ContainsValue(-1));
    other.CopyValues(rights);
    EXPECT_FALSE(other.IsEqual(rights));
    rights.ExcludeValue(0);
    EXPECT_TRUE(other.IsEqual(rights));
    rights.Clear();
    EXPECT_TRUE(rights.IsEmpty());
}
