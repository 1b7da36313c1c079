// Gives a slide twelve new theme colours, and colours its shapes, texts and tables after them.
#pragma once

#include "zenpando/fulltext/engine/kxfulltextbeautifycommand.h"

#include <QColor>

class KxChangeColor : public KxFullTextBeautifyCommand
{
    Q_OBJECT
public:
    int type() const override { return ChangeColor; }

protected:
    HRESULT change(CommandResult& result) override;

private:
    QVector<QColor> colors() const; // none unless there are twelve
    int backgroundMode() const;
};
