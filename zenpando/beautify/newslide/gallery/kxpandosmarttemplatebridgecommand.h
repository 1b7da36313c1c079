// No button: other parts of the application find it by name and call its slots.
#pragma once

#include "host/shell/kcommand.h"

class _Presentation;

class KxPandoSmartTemplateBridgeCommand : public KCommand
{
    Q_OBJECT

public:
    using KCommand::KCommand;

public slots:
    // "mid", "tid", "tdx", "cat", "file_type", "file_key", "file_name" and "slides"; all files are on this machine.
    bool beautifyDocument(const QVariantMap& info);
    bool isPomraBeautifyTemplate(_Presentation* document); // and was never saved
    bool isBeautifyPresentation(_Presentation* document);
};
