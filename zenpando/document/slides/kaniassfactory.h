// Assistants that show the animations of a page, by the key of the model that the page edits. Who adds one puts one
// static item beside it.
#pragma once

#include "zenpando/core/keyeditems.h"

class KAniAssBase;

class KAniAssFactoryItemBase
{
public:
    explicit KAniAssFactoryItemBase(const char* key) { KeyedItems<KAniAssFactoryItemBase>::enter(key, this); }
    virtual ~KAniAssFactoryItemBase() = default;
    virtual KAniAssBase* create() const = 0;
};

template<class Assistant>
class KAniAssFactoryItem : public KAniAssFactoryItemBase
{
public:
    using KAniAssFactoryItemBase::KAniAssFactoryItemBase;
    KAniAssBase* create() const override { return new Assistant; }
};

// A new one, which the caller owns. Null for an unknown key.
inline KAniAssBase* createAniAssistant(const QString& key)
{
    const KAniAssFactoryItemBase* item = KeyedItems<KAniAssFactoryItemBase>::find(key);
    return item ? item->create() : nullptr;
}
