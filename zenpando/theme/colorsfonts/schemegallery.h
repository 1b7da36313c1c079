// The buttons in the ribbon whose drop-downs offer colour schemes and pairs of fonts, and the pages in them.
#pragma once

#include "host/shell/kcommand.h"
#include "zenpando/web/kpomracommoncommand.h"
#include "zenpando/web/kxpomracommonwebwidget.h"

// Whoever opens the drop-down may say where the user comes from.
class SchemeGalleryCommand : public KPomraCommonCommand<KxGalleryCommand>
{
    Q_OBJECT
    Q_PROPERTY(QString productEntry READ productEntry WRITE setProductEntry)

public:
    // The entry is what can hide the button.
    SchemeGalleryCommand(KMainWindow* window, QObject* parent, const QString& entry);

    QString productEntry() const { return m_productEntry; }
    void setProductEntry(const QString& entry) { m_productEntry = entry; }

    void update() override;
    QWidget* createPocketWidget(QWidget* parent) override;

public slots:
    void onEntryControlUpdate(bool hide, const QString& key, const QString& value);

signals:
    void menuButtonPopUp(); // the drop-down is to open again

protected:
    virtual bool canBeUsed() const; // with the document as it is

private:
    QString m_productEntry;
    bool m_isHidden;
};

// Tells its page at each show where the user comes from, and whether slides can be seen.
class SchemeGalleryPage : public KxPomraCommonWebWidget
{
    Q_OBJECT

public:
    // The entries are those of the ribbon's tab "Design" and of the other tabs.
    SchemeGalleryPage(KCommand* command, QWidget* parent, const QString& name, const QString& designEntry,
                      const QString& otherEntry);

public slots:
    void showAgain(); // the drop-down

protected:
    void showEvent(QShowEvent* event) override;
    void notifyPage();

private:
    QString m_designEntry;
    QString m_otherEntry;
};
