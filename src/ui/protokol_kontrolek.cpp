// How a window takes, checks and shows the values of its controls. What concerns the whole window goes up to the
// outermost form, what concerns one control down to the embedded form that it is in.
#include "FSLVDBBs.h"

#include <algorithm>

#include "rtl/Exceptions.h"
#include "vcl/Edits.h"

namespace {

// Sets a flag of a window for one scope. A rule may destroy the window meanwhile.
class TFlaga {
public:
    TFlaga(const TForm& okno, bool& flaga, bool stan)
        : FOkno(okno), FFlaga(flaga), FPrzedtem(std::exchange(flaga, stan))
    {
    }
    ~TFlaga()
    {
        if (FOkno)
            FFlaga = FPrzedtem;
    }
    TFlaga(const TFlaga&) = delete;

private:
    const TAlive FOkno;
    bool& FFlaga;
    const bool FPrzedtem;
};

}    // namespace

// ---- Who is asked

TFmSLVDBBase* TFmSLVDBBase::InnyFormularzNadrzedny() const
{
    auto* nadrzedny = dynamic_cast<TFmSLVDBBase*>(GetOuterForm());
    return nadrzedny != this ? nadrzedny : nullptr;
}

TFmSLVDBBase* TFmSLVDBBase::FormularzKontrolki(const TControl* kontrolka) const
{
    if (!kontrolka || kontrolka == this)
        return nullptr;
    TFmSLVDBBase* formularz = nullptr;
    for (TWinControl* rodzic = kontrolka->GetParent(); rodzic && rodzic != this; rodzic = rodzic->GetParent())
        if (auto* osadzony = dynamic_cast<TFmSLVDBBase*>(rodzic))
            formularz = osadzony;
    return formularz;
}

std::vector<TWinControl*> TFmSLVDBBase::KontrolkiWKolejnosci() const
{
    std::vector<TWinControl*> kontrolki;
    GetTabOrderList(kontrolki);
    return kontrolki;
}

std::vector<TFmSLVDBBase*> TFmSLVDBBase::OsadzoneFormularze() const
{
    std::vector<TFmSLVDBBase*> formularze;
    for (TWinControl* kontrolka : KontrolkiWKolejnosci())
        if (auto* formularz = dynamic_cast<TFmSLVDBBase*>(kontrolka);
            formularz && formularz->GetVisible() && !FormularzKontrolki(formularz))
            formularze.push_back(formularz);
    return formularze;
}

// ---- What a window does unless it has rules of its own

void TFmSLVDBBase::OdswiezPrzyciski()
{
    if (TFmSLVDBBase* nadrzedny = InnyFormularzNadrzedny())
        nadrzedny->OdswiezPrzyciski();
}

void TFmSLVDBBase::PodajTekstKontrolki(AnsiString& tekst, TWinControl* kontrolka, bool doPokazania)
{
    if (TFmSLVDBBase* formularz = FormularzKontrolki(kontrolka))
        formularz->PodajTekstKontrolki(tekst, kontrolka, doPokazania);
}

// Returns the embedded window that is asked next. A rule may remove the control. Whoever had more to do with a window
// that it has destroyed is given up.
TFmSLVDBBase* TFmSLVDBBase::Zastosuj(std::function<void()> TRegulaKontrolki::*czesc, const TWinControl& kontrolka) const
{
    const TAlive okno(*this), jest(kontrolka);
    for (const TRegulaKontrolki& regula : FReguly)
        if (jest && regula.Kontrolka == &kontrolka && regula.*czesc) {
            std::function(regula.*czesc)();
            if (!okno)
                Abort();
        }
    return jest ? FormularzKontrolki(&kontrolka) : nullptr;
}

void TFmSLVDBBase::AkceptujUstawienieKontrolki(TWinControl* kontrolka)
{
    if (TFmSLVDBBase* formularz = Zastosuj(&TRegulaKontrolki::Przyjmij, *kontrolka))
        formularz->AkceptujUstawienieKontrolki(kontrolka);
}

void TFmSLVDBBase::EnterNaKontrolce(TWinControl* kontrolka, bool& dalej, bool ctrl)
{
    if (TFmSLVDBBase* formularz = FormularzKontrolki(kontrolka))
        formularz->EnterNaKontrolce(kontrolka, dalej, ctrl);
}

void TFmSLVDBBase::DostosujKontrolke(TWinControl* kontrolka)
{
    if (TFmSLVDBBase* formularz = Zastosuj(&TRegulaKontrolki::Dostosuj, *kontrolka))
        formularz->DostosujKontrolke(kontrolka);
}

void TFmSLVDBBase::ModyfikujPrzyciski(TMStatusButtonBar* pasek)
{
    for (TFmSLVDBBase* formularz : OsadzoneFormularze())
        formularz->ModyfikujPrzyciski(pasek);
}

bool TFmSLVDBBase::ObsluzPrzycisk(TMStatusButton* przycisk, bool flaga, bool wykonaj)
{
    for (TFmSLVDBBase* formularz : OsadzoneFormularze())
        if (formularz->ObsluzPrzycisk(przycisk, flaga, wykonaj))
            return true;
    return false;
}

// ---- All controls

// The rule of one may remove others.
void TFmSLVDBBase::DlaKazdejKontrolki(const std::function<void(TWinControl& kontrolka)>& zrob)
{
    for (TWinControl* kontrolka : KontrolkiWKolejnosci())
        if (const auto obecne = KontrolkiWKolejnosci(); std::ranges::find(obecne, kontrolka) != obecne.end())
            zrob(*kontrolka);
}

void TFmSLVDBBase::AkceptujWszystkieKontrolki()
{
    if (TFmSLVDBBase* nadrzedny = InnyFormularzNadrzedny())
        return nadrzedny->AkceptujWszystkieKontrolki();
    const TFlaga ignoruj(*this, FIgnorujZmiany, true), akceptacja(*this, FAkceptacjaWToku, true);
    DlaKazdejKontrolki([this](TWinControl& kontrolka) {
        const TAlive jest(kontrolka);
        try {
            AkceptujKontrolke(kontrolka);
        } catch (...) {
            if (jest)
                PokazOdrzucona(kontrolka);
            throw;
        }
    });
    for (TWinControl* kontrolka : KontrolkiWKolejnosci())
        kontrolka->EndTyping();
}

void TFmSLVDBBase::AkceptujKontrolke(TWinControl& kontrolka)
{
    if (auto* siatka = dynamic_cast<TMCustomGrid*>(&kontrolka)) {
        const TFlaga przyjmujZmiany(*this, FIgnorujZmiany, false);    // the cell that is still being edited
        siatka->HideEditorNoMove();
    }
    if (auto* data = dynamic_cast<TDateTimePicker*>(&kontrolka)) {
        const TAlive jest(kontrolka);
        data->AcceptTyped();
        if (!jest)    // its handler has destroyed it, perhaps with the window
            Abort();
    }
    if (auto* edytor = dynamic_cast<TMEditor*>(&kontrolka)) {
        if (!edytor->GetEnabled() || edytor->GetReadOnly())
            return;
        AnsiString tekst = edytor->GetText();
        PodajTekstKontrolki(tekst, edytor, false);
        edytor->SetText(tekst);
        AkceptujUstawienieKontrolki(edytor);
    } else if (!dynamic_cast<TMCustomGrid*>(&kontrolka)) {
        AkceptujUstawienieKontrolki(&kontrolka);
    }
}

void TFmSLVDBBase::DostosujWszystkieKontrolki()
{
    if (TFmSLVDBBase* nadrzedny = InnyFormularzNadrzedny())
        return nadrzedny->DostosujWszystkieKontrolki();
    {
        const TFlaga ignoruj(*this, FIgnorujZmiany, true);
        DlaKazdejKontrolki([this](TWinControl& kontrolka) { DostosujKontrolke(&kontrolka); });
    }
    OdswiezPrzyciski();
}

// ---- One control

// What is typed next replaces the refused text, also when the focus has been there all the time.
void TFmSLVDBBase::PokazOdrzucona(TWinControl& kontrolka)
{
    const TAlive jest(kontrolka);
    PokazKontrolke(&kontrolka);
    if (jest)
        kontrolka.BeginTyping();
}

void TFmSLVDBBase::PrzyjmijZmiane(TWinControl& kontrolka, const std::function<void()>& przyjecie)
{
    const TFlaga ignoruj(*this, FIgnorujZmiany, true);
    const TAlive okno(*this), jest(kontrolka);    // its rule may have removed it
    std::exception_ptr odmowa;
    try {
        przyjecie();
    } catch (...) {
        odmowa = std::current_exception();
    }
    if (jest && !(odmowa && dynamic_cast<TSLVMemo*>(&kontrolka)))    // nobody wants to type a long text anew
        DostosujKontrolke(&kontrolka);
    if (okno)
        OdswiezPrzyciski();
    if (odmowa && jest)
        PokazOdrzucona(kontrolka);
    if (odmowa)
        std::rethrow_exception(odmowa);
}

void TFmSLVDBBase::ZmianaKontrolki(TObject* nadawca)
{
    auto* kontrolka = dynamic_cast<TWinControl*>(nadawca);
    if (FIgnorujZmiany || !kontrolka)
        return;
    PrzyjmijZmiane(*kontrolka, [&] {
        auto* edit = dynamic_cast<TEdit*>(kontrolka);
        if (edit && edit != GetActiveControl() && edit->GetEnabled())
            edit->Select(0, 0);    // so that a long text shows its beginning
        if (!dynamic_cast<TMCustomGrid*>(kontrolka))
            AkceptujUstawienieKontrolki(kontrolka);
    });
}

void TFmSLVDBBase::MEditorAcceptText(TObject* nadawca, int, int, const AnsiString& tekst)
{
    auto* edytor = dynamic_cast<TMEditor*>(nadawca);
    if (FIgnorujZmiany || !edytor)
        return;
    PrzyjmijZmiane(*edytor, [&] {
        edytor->SetText(tekst);
        AkceptujUstawienieKontrolki(edytor);
    });
}

void TFmSLVDBBase::MEditorGetEditText(TObject* nadawca, int, int, AnsiString& tekst)
{
    if (auto* edytor = dynamic_cast<TMEditor*>(nadawca))
        PodajTekstKontrolki(tekst, edytor, false);
}

void TFmSLVDBBase::MEditorGetText(TObject* nadawca, int, int, AnsiString& tekst)
{
    if (auto* edytor = dynamic_cast<TMEditor*>(nadawca))
        PodajTekstKontrolki(tekst, edytor, true);
}
