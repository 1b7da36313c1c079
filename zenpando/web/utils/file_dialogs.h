// The application's file dialogs, set up for the module.
#pragma once

#include "host/shell/widgets/dialogs.h"

class KOpenSaveDlgParams : public KROStringsMapImpl
{
public:
    struct Setup {
        QString fileName;
        QString defaultExtension;
        QString filter; // "description|patterns|description|patterns"
        int filterIndex = 1;
        QString title; // empty: "Open"
        quint32 options = 0;
        QString folder;
        bool ctl3D = false;
        bool canCustom = false;
    };
    static constexpr quint32 SeveralFiles = 0x40;
    static constexpr quint32 NoRecentTab = 0x1000000;

    void setOpenParams(const Setup& setup);
    void addBool(const QString& key, bool value);
};

// The chosen file, with several allowed the files joined by "|". Empty when the user gives up.
QString showOpenPictureDialog(bool several);
QString showOpenPictureOrMetafileDialog(const QString& business); // which names the asker in reports
