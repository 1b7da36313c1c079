/*
 * Keeps a property map for each presentation id and hands out the active one's, after dropping
 * those of presentations that can no longer be found.
 */
#include "zenpando/beautify/pageapi/page_properties.h"

#include "host/document/application.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/edit_state.h"

#include <map>

namespace
{

// By the id of the presentation; under 0 while there is none.
struct KxBeautifyDocumentJsApiAssist {
    std::map<quint32, QVariantMap> properties;
};

} // namespace

QVariantMap& activePageProperties()
{
    auto& all = ZenPandoManager::instance()
                    ->service<KxBeautifyDocumentJsApiAssist>([] { return new KxBeautifyDocumentJsApiAssist; })
                    ->properties;
    // Swept at each access. Entry 0 is spared, as it belongs to no presentation that could be
    // looked up.
    std::erase_if(all, [](const auto& entry) {
        return entry.first != 0 && !DocumentCollection::instance().findPresentationById(entry.first);
    });
    // Creates an empty map at the first access for an id.
    return all[BEAUTIFYDOCUMENT::getActivePresentationId()];
}
