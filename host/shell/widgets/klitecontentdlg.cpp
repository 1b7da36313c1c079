#include "host/shell/widgets/klitecontentdlg.h"

#include "host/shell/widgets/dialogs.h"
#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/skinned.h"

#include <QBoxLayout>

KLiteContentDlg::KLiteContentDlg(QWidget* parent)
    : KLiteDialog(parent)
    , m_title(new KLiteLabel(this))
    , m_titleRow(new QHBoxLayout)
    , m_content(new KLiteLabel(this))
    , m_first(new KLiteButton(this))
    , m_second(new KLiteButton(this))
{
    QFont bold = m_title->font();
    bold.setBold(true);
    m_title->setFont(bold);
    m_title->setTextFormat(Qt::PlainText);
    m_content->setTextFormat(Qt::PlainText);
    m_content->setWordWrap(true);
    m_first->applyThemeClass(QStringLiteral("KLiteButton_Status_Highlight"));
    connect(m_first, &QAbstractButton::clicked, this, [this] { done(FirstButton); });
    connect(m_second, &QAbstractButton::clicked, this, [this] { done(SecondButton); });
    addChildToDragArea(m_title);
    setDefaultCloseBtnVisible(true);
    setMinimumSize(scaled(400), scaled(166));

    auto* buttons = new QHBoxLayout;
    buttons->addStretch();
    buttons->addWidget(m_first);
    buttons->addWidget(m_second);
    auto* all = new QVBoxLayout(this);
    all->setContentsMargins(scaled(24), scaled(18), scaled(24), scaled(18));
    all->setSpacing(scaled(12));
    m_titleRow->addWidget(m_title, 1);
    all->addLayout(m_titleRow);
    all->addWidget(m_content, 1);
    all->addLayout(buttons);
}

void KLiteContentDlg::addTitleButton(KLiteButton* button)
{
    constexpr int roomOfCloseButton = 20;
    m_titleRow->addWidget(button);
    m_titleRow->setContentsMargins(0, 0, scaled(roomOfCloseButton), 0);
}

void KLiteContentDlg::setTitle(const QString& title)
{
    m_title->setText(title);
}

void KLiteContentDlg::setContent(const QString& text)
{
    m_content->setText(text);
}

void KLiteContentDlg::setButtonTexts(const QString& first, const QString& second)
{
    m_first->setText(first);
    m_second->setText(second);
    m_second->setVisible(!second.isEmpty());
}

int KLiteContentDlg::exec()
{
    const int answer = takeDialogAnswer();
    if (answer < 0)
        return KLiteDialog::exec();
    if (answer == AnswerOk || answer == AnswerYes)
        return FirstButton;
    return answer == AnswerCancel ? Closed : SecondButton;
}
