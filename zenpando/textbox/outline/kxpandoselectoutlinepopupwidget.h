// The levels of an outline, each with what stands before its paragraphs.
#pragma once

#include <QWidget>

class KxPandoSelectOutlinePopupWidget : public QWidget
{
    Q_OBJECT

public:
    explicit KxPandoSelectOutlinePopupWidget(QWidget* parent);

private slots:
    void onSelectLineLevelButtonClicked(int level); // from 0
};
