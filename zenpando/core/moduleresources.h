// The module's own folder, its texts and its bundled pictures.
#pragma once

#include <QString>

#include <memory>

// The versioned folder that holds the library, "*.rcc", "mui/(language)" and "res". Empty when it isn't installed.
QString getModuleResourceDir();

// Installed while this lives.
class ModuleResources
{
public:
    ModuleResources();
    ~ModuleResources();

private:
    struct Private;
    std::unique_ptr<Private> d;
};
