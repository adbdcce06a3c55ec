#include "operacje_automatyczne.h"

#include "tollib/TMConfig.h"
#include "tollib/TxTools.h"

void TSLVCmdLineAutoOp::DodajDoListy(TList* lista, const AnsiString& nazwa, const AnsiString& parametry)
{
    lista->Add(new TSLVCmdLineAutoOp{nazwa, parametry});
}

int TSLVCmdLineAutoOp::IleWLiscie(const TList* lista) { return lista->GetCount(); }

TSLVCmdLineAutoOp* TSLVCmdLineAutoOp::KolejnaWLiscie(const TList* lista, int i)
{
    return i >= 0 && i < lista->GetCount() ? static_cast<TSLVCmdLineAutoOp*>((*lista)[i]) : nullptr;
}

TList* TSLVCmdLineAutoOp::WyczyscListe(TList* lista)
{
    for (int i = 0; i < lista->GetCount(); ++i)
        delete KolejnaWLiscie(lista, i);
    lista->Clear();
    return lista;
}

int TSLVCmdLineAutoOp::DekodujParametry(TMConfig* zbior, const AnsiString& parametry)
{
    zbior->Params.Clear();
    TStringList pola;
    TxTools(parametry).ParseLineFields(pola, ';');
    for (const AnsiString& pole : pola) {
        const int znakRownosci = pole.Find("=");
        const AnsiString nazwa =
            Trim(TMCfgParam::ValidateName(Trim(AnsiUpperCase(pole.Substring(0, std::max(znakRownosci, 0))))));
        if (nazwa.IsEmpty())
            continue;
        zbior->Param(nazwa).SetValue(Trim(pole.Substring(znakRownosci + 1)));
    }
    return zbior->Params.GetCount();
}
