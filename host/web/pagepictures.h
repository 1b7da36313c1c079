// Pictures that the application makes for one page. They lie in a folder of their own and are answered under addresses
// that nobody can guess, for as long as this object lives; then the folder goes.
#pragma once

#include <QString>
#include <QStringList>

class PagePictures
{
public:
    explicit PagePictures(const QString& folder); // made anew
    ~PagePictures();
    PagePictures(const PagePictures&) = delete;
    PagePictures& operator=(const PagePictures&) = delete;

    QString folder() const { return m_folder; }
    // "personallocal:/imgpath/…" for a file in the folder. Empty for a name that leads out of it, or to nothing.
    QString addressOf(const QString& name);

    static void registerScheme(); // before the application object exists

private:
    QString m_folder;
    QStringList m_tokens;
};
