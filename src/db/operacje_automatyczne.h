#pragma once
#include "rtl/Classes.h"

class TMConfig;

inline namespace slvdb {

// Work that a program was started to do without a user. A list of them belongs to the host, its entries to the list.
class TSLVCmdLineAutoOp {
public:
    AnsiString Nazwa;
    AnsiString Parametry;    // "name=value" separated by ";"

    static void DodajDoListy(TList* lista, const AnsiString& nazwa, const AnsiString& parametry);
    static int IleWLiscie(const TList* lista);
    static TSLVCmdLineAutoOp* KolejnaWLiscie(const TList* lista, int i);    // null past the end
    static TList* WyczyscListe(TList* lista);
    // Replaces the parameters of the set; their names become upper case. Returns their number.
    static int DekodujParametry(TMConfig* zbior, const AnsiString& parametry);
};

}    // namespace slvdb
