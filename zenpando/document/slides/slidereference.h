// A slide as it was when something was asked for it, for the answer that comes later. Meanwhile the user may have
// moved it, typed in it, deleted it or closed its presentation. A value.
#pragma once

#include <QByteArray>

#include <memory>

class _Slide;

class SlideReference
{
public:
    SlideReference() = default;
    explicit SlideReference(_Slide* slide);

    _Slide* slide() const; // null while it is deleted, and once its presentation has closed
    bool isClosed() const; // it can't come back
    // It is there and holds what it held. Changes that were undone or cancelled don't count, nor do tags.
    bool isUnchanged() const;

private:
    _Slide* m_slide = nullptr;
    std::weak_ptr<const void> m_presentationLife;
    QByteArray m_digest;
};
