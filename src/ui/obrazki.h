#pragma once
#include <initializer_list>

#include "vcl/Graphics.h"

inline namespace slvdb {

// Pictures of ui/obrazki, which are part of the program; a missing one raises.
TPicture Obrazek(const AnsiString& folder, const AnsiString& nazwa);
void WczytajObrazki(TMPicList& lista, const char* folder, std::initializer_list<const char*> nazwy);

}    // namespace slvdb
