// Asks what becomes of a result that nobody has saved.
#pragma once

#include "host/shell/widgets/klitecontentdlg.h"

#include <functional>

class KxBeautifyFullQuitDlg : public KLiteContentDlg
{
    Q_OBJECT

public:
    enum Choice { Quit = SecondButton, ApplyAndQuit = FirstButton }; // else the user stays

    KxBeautifyFullQuitDlg(QWidget* parent, std::function<void(const QString& address)> feedback);
};
