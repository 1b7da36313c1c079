// A question with a title and one or two buttons.
#pragma once

#include "host/shell/widgets/klitewidget.h"

class KLiteButton;
class KLiteLabel;
class QHBoxLayout;

class KLiteContentDlg : public KLiteDialog
{
    Q_OBJECT

public:
    explicit KLiteContentDlg(QWidget* parent = nullptr);

    enum Answer { SecondButton = 0, FirstButton = 1, Closed = 2 };

    void setTitle(const QString& title);
    void setContent(const QString& text);
    void setButtonTexts(const QString& first, const QString& second = {});

    KLiteButton* button(Answer which) const { return which == SecondButton ? m_second : m_first; }
    void addTitleButton(KLiteButton* button); // beside the one that closes

    int exec() override; // a queued answer counts in its place
    void reject() override { done(Closed); }

private:
    KLiteLabel* m_title;
    QHBoxLayout* m_titleRow;
    KLiteLabel* m_content;
    KLiteButton* m_first;
    KLiteButton* m_second;
};
