#include "USLVERR.h"

#include "tollib/TMLgTools.h"
#include "tollib/TxTools.h"

ESLVExceptionBase::ESLVExceptionBase(int kod, const Exception* przyczyna) : EMException(przyczyna, ""), FKod(kod) {}

AnsiString ESLVExceptionBase::MacCode() const
{
    TxTools numer(ToText(FKod));
    numer.PadLeft('0', 4, 0);
    return AnsiString("SLV/") + GetSLVCodePrefix() + "/" + numer.GetText();
}

static void WezTeksty(const ESLVExceptionBase& blad, AnsiString& komunikat, AnsiString& opis)
{
    komunikat = TMLgTools::GetString("SlvDB_USLVERR", "m_00001", 0, "Nieznany wyjątek");
    opis = TMLgTools::GetString("SlvDB_USLVERR", "d_00001", 0, "Brak opisu");
    blad.GetSLVAttributes(komunikat, opis);
}

AnsiString ESLVExceptionBase::MacMessage() const
{
    AnsiString komunikat, opis;
    WezTeksty(*this, komunikat, opis);
    return komunikat;
}

AnsiString ESLVExceptionBase::MacDescription() const
{
    AnsiString komunikat, opis;
    WezTeksty(*this, komunikat, opis);
    const AnsiString tematy = EMException::MacDescription();
    return opis + (opis.IsEmpty() || tematy.IsEmpty() ? "" : "\r\n") + tematy;
}

void ESLVExceptionBase::Assign(const EMException* zrodlo)
{
    EMException::Assign(zrodlo);
    if (const auto* rodzina = dynamic_cast<const ESLVExceptionBase*>(zrodlo))
        FKod = rodzina->FKod;
}

AnsiString slvdb::TematyBledu(const EMException& blad)
{
    AnsiString tekst;
    for (int i = 0; i < blad.GetTopicCount(); ++i) {
        const EMException::TTopic& temat = blad.GetTopics(i);
        tekst += "[" + temat.GetCode() + "] " + temat.GetTitle() + "\r\n" + temat.GetDescription() + "\r\n";
    }
    return tekst;
}
