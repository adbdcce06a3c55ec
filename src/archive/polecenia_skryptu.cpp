#include <cerrno>

#include "USLVDB.h"
#include "USLVDBEr.h"
#include "USlvArch.h"
#include "linia_skryptu.h"
#include "rtl/Exceptions.h"
#include "rtl/Files.h"
#include "tollib/TMLgTools.h"
#include "uruchomienie.h"

namespace {

const AnsiString& Parametr(TStrings* parametry, int i)
{
    if (i >= parametry->GetCount())
        throw ESLVDBError(bladZaMaloParametrow, "", nullptr);
    return (*parametry)[i];
}

// A refusal of the system under the number of the command.
template <class TPraca>
void PodKodem(int kodBledu, const TPraca& praca)
{
    try {
        praca();
    } catch (const Exception& blad) {
        throw ESLVDBError(kodBledu, "", &blad);
    }
}

Process Uruchom(std::vector<AnsiString> slowa)
{
    try {
        return UruchomIZaczekaj(slowa);
    } catch (const EMWin32LastError& blad) {
        // The family's programs are installed with this ending.
        if (blad.Code != ENOENT || slowa.empty() || slowa.front().IsEmpty())
            throw;
    }
    slowa.front() += ".exe";
    return UruchomIZaczekaj(slowa);
}

}    // namespace

void TSLVSkrypt::Kopiuj(TStrings* parametry)
{
    const AnsiString cel = Parametr(parametry, 1), zrodlo = Parametr(parametry, 0);
    PodKodem(bladKopiowaniaPliku, [&] {
        Files::ClearReadOnly(cel);
        Files::Copy(zrodlo, cel);
    });
}

void TSLVSkrypt::Przenies(TStrings* parametry)
{
    const AnsiString cel = Parametr(parametry, 1), zrodlo = Parametr(parametry, 0);
    PodKodem(bladPrzenoszeniaPliku, [&] {
        Files::ClearReadOnly(cel);
        Files::Move(zrodlo, cel);
    });
}

void TSLVSkrypt::Usun(TStrings* parametry)
{
    const AnsiString plik = Trim(Parametr(parametry, 0));
    if (!Files::Exists(plik))
        return;
    PodKodem(bladUsuwaniaPliku, [&] {
        Files::ClearReadOnly(plik);
        Files::Remove(plik);
    });
}

void TSLVSkrypt::Wykonaj(TStrings* parametry)
{
    std::vector<AnsiString> slowa;
    for (const AnsiString& parametr : *parametry)
        if (const AnsiString slowo = Trim(parametr); slowa.empty() || !slowo.IsEmpty())
            slowa.push_back(slowo);

    PodKodem(bladUruchomieniaAplikacji, [&] {
        const Process program = Uruchom(slowa);
        if (program.Killed())    // its work is half done, and the next line may rely on it
            throw Exception(TMLgTools::GetString("SlvDB_USlvArch", "str_00001", 0, "Program został przerwany"));
        if (program.ExitCode() != 0)
            Zanotuj(FWiersz, Replace(Replace(TMLgTools::GetString("SlvDB_USlvArch", "str_00002", 0,
                                                                  "program {0} zakończył się kodem {1}"),
                                             "{1}", ToText(program.ExitCode())),
                                     "{0}", NazwaPliku(slowa.front())));
    });
}

void TSLVSkrypt::Polacz(TStrings*)
{
    if (Baza)
        throw ESLVDBError(bladSkryptNieRozlaczono, "", nullptr);
    if (OnPolacz)
        OnPolacz(this);
    if (Baza)
        NazwaPolaczenia = Baza->FNazwaPolaczenia;
}

void TSLVSkrypt::Rozlacz(TStrings*)
{
    if (!Baza)
        throw ESLVDBError(bladSkryptBezPolaczenia, "", nullptr);
    FLink.reset();    // it may keep tables locked, and the host still writes that its session ends
    if (OnRozlacz)
        OnRozlacz(this);
}

void TSLVSkrypt::Przejdz(TStrings* parametry)
{
    AnsiString katalog = Trim(Parametr(parametry, 0));
    if (katalog.Length() > 1 && katalog[katalog.Length() - 1] == '\\')
        katalog.Delete(katalog.Length() - 1);
    PodKodem(bladZmianyKatalogu, [&] { Files::SetCurrentFolder(katalog); });
}
