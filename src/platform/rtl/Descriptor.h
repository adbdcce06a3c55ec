#pragma once
#include <unistd.h>
#include <utility>

inline namespace rtl {

// An open file of the system; -1 when the opening failed.
class TDescriptor {
public:
    explicit TDescriptor(int descriptor = -1) : FDescriptor(descriptor) {}
    TDescriptor(TDescriptor&& other) noexcept : FDescriptor(std::exchange(other.FDescriptor, -1)) {}
    TDescriptor& operator=(TDescriptor&& other) noexcept
    {
        std::swap(FDescriptor, other.FDescriptor);
        return *this;
    }
    ~TDescriptor()
    {
        if (FDescriptor >= 0)
            close(FDescriptor);
    }
    operator int() const { return FDescriptor; }

private:
    int FDescriptor;
};

}    // namespace rtl
