#pragma once
#include "rtl/Classes.h"

// Base of the library's data modules.
class TDmSLVDBBase : public TDataModule {
    RTL_CLASS(TDmSLVDBBase, TDataModule)
    using TDataModule::TDataModule;
};
