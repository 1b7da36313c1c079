// The pages that a list in the tree names, in its order. Read again only after the part with the list was edited.
#pragma once

#include "host/document/modelregistry.h"

template<class Page>
class PageList
{
public:
    // "pageOf" leads from an entry to its page; null entries are left out: their part is missing in the file.
    template<class PageOf>
    const std::vector<Page*>& read(const ModelRegistry& models, const package::Part* owner, pugi::xml_node list,
                                   PageOf&& pageOf)
    {
        if (!owner)
            m_pages.clear();
        if (!owner || m_revision == models.revisionBesideShapes(*owner) + 1)
            return m_pages;
        m_revision = models.revisionBesideShapes(*owner) + 1;
        m_pages.clear();
        for (pugi::xml_node entry : list.children())
            if (Page* page = pageOf(entry))
                m_pages.push_back(page);
        return m_pages;
    }

private:
    std::vector<Page*> m_pages;
    quint64 m_revision = 0;
};

template<class Page>
int numberOf(const std::vector<Page*>& pages, const Page* page) // from 1; 0 = not among them
{
    const auto found = std::find(pages.begin(), pages.end(), page);
    return found == pages.end() ? 0 : int(found - pages.begin()) + 1;
}
