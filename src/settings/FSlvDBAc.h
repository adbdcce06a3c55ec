#pragma once
#include "FSLVDBDg.h"

// The right to write settings of the machine, and the window that says it is missing.
class TFmSLVDBNoUserPrivileges : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmSLVDBNoUserPrivileges, TFmSLVDBDlgBase)
    using TFmSLVDBDlgBase::TFmSLVDBDlgBase;
    // True: about programs that start with the system. A program without windows gets a line on its error stream.
    static void Pokaz(bool autostart);
    static void PokazOkno(const AnsiString& tytul);    // for CreateGlobalResources
    static bool IsRunAsAdmin();
    // Writes a value, reads it back and deletes it. Takes a fifth of a second.
    static bool CzyJestDostepDoLocalMachineSoftwareTolvar();

protected:
    void Design() override;
};
