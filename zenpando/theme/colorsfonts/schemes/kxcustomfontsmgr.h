// The fonts that the user can make a scheme of: the installed ones, for Latin and for East Asian writing, with those
// that he has used last apart.
#pragma once

#include <QObject>
#include <QVariantMap>

struct KxCustomFontItem {
    int id = 0; // among the online fonts; 0 for others
    QString name;
};
using KxCustomFonts = QList<KxCustomFontItem>;

class KxCustomFontsMgr : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    void loadRecommendFonts(); // ends in sigGetFontLst, inside the call
    bool isFontExist(const QString& name);

signals:
    // "asian" and "latin", each with "recent", "recommend" and "local": lists of "fontId", "fontName",
    // "fontPreviewUrl".
    void sigGetFontLst(const QVariantMap& lists);

private:
    void loadLocalFonts();

    KxCustomFonts m_latin;
    KxCustomFonts m_asian;
};

// Names that begin with a Chinese character, then those that hold one, then the others.
bool fontNameLess(const QString& a, const QString& b);
