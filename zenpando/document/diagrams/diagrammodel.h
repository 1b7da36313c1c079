// The diagrams among some shapes, each as a tree of its parts. Made for one operation: it holds plain pointers to
// shapes and doesn't see later changes.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/units/kbeautifyunitroot.h"

#include <memory>
#include <vector>

class KBeautifyDiagramToolBase;

class DiagramNode
{
public:
    // The parts of one kind, in the order of their indexes. A kind is a letter's number, see unitTypeLetterIndex.
    struct Group {
        int letterIndex;
        std::vector<std::unique_ptr<DiagramNode>> nodes;
    };

    explicit DiagramNode(const KPandoBeautifyUnit& unit, const DiagramNode* parent = nullptr);

    // Several containers can make up one diagram. Each comes with all below it.
    void addUnit(const KPandoBeautifyUnit& unit);
    const KPandoBeautifyUnit& unit() const { return *m_units.front(); }
    Shape* shape() const { return unit().shape(); } // null for parts that only hold others
    const std::vector<Group>& groups() const { return m_groups; }
    std::vector<const DiagramNode*> parts(int letterIndex) const; // the nodes of one group

    const DiagramNode* findContent(const Shape& shape) const;
    // The diagram's direct part that this node belongs to; null for the diagram itself.
    const DiagramNode* item() const;
    // Of the node and all below it, groups in place of their members.
    BEAUTIFYDOCUMENT::DrawingShapes shapes() const;
    // What takes the user's words, pictures or tables: all single parts but decorations and icons, the node itself
    // included, in the order of the tree.
    std::vector<const DiagramNode*> contentNodes() const;

private:
    void collectShapes(BEAUTIFYDOCUMENT::DrawingShapes& found) const;
    void collectContentNodes(std::vector<const DiagramNode*>& found) const;

    std::vector<const KPandoBeautifyUnit*> m_units;
    const DiagramNode* m_parent;
    std::vector<Group> m_groups;
};

class DiagramModel
{
public:
    struct Diagram {
        int id; // as its tag says, else that of one of its shapes
        std::unique_ptr<DiagramNode> node;
    };

    // Null without shapes.
    static std::unique_ptr<DiagramModel> build(const KBeautifyDiagramToolBase& tool,
                                               const BEAUTIFYDOCUMENT::DrawingShapes& shapes);

    const std::vector<Diagram>& diagrams() const { return m_diagrams; }
    const DiagramNode* findDiagram(int id) const;
    const DiagramNode* findDiagramWith(const Shape& content) const;

private:
    explicit DiagramModel(std::unique_ptr<KBeautifyUnitRoot> root);

    std::unique_ptr<KBeautifyUnitRoot> m_root; // the nodes point into its units
    std::vector<Diagram> m_diagrams;
};
