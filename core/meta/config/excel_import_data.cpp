#include "core/meta/config/excel_import_data.h" // so that it is compiled, until something uses it
