// The names of the tags that the module keeps on shapes, slides and masters. They stand in users' files and in
// templates: never change one.
#pragma once

#include <QString>

namespace TagKey
{

// All names of the module's own family begin like this.
inline const QString familyPrefix = QStringLiteral("OVO_VQ_");

// What was beautified or recognised has this flag with the value below; nothing else counts.
inline const QString beautifyFlag = QStringLiteral("OVO_VQ_BEAUTIFY_FLAG");
inline const QString beautifyFlagValue = QStringLiteral("#vq#");

// What a shape is on its slide. Type and index are paths from the outermost container down, joined by '_'.
inline const QString unitType = QStringLiteral("OVO_VQ_UNIT_TYPE");
inline const QString unitIndex = QStringLiteral("OVO_VQ_UNIT_INDEX");
inline const QString unitId = QStringLiteral("OVO_VQ_UNIT_ID"); // id, type and index, joined by '*'
inline const QString unitSubType = QStringLiteral("OVO_VQ_UNIT_SUBTYPE");
inline const QString unitTextSubType = QStringLiteral("OVO_VQ_UNIT_TEXT_SUBTYPE");
inline const QString unitLayerLevel = QStringLiteral("OVO_VQ_UNIT_LAYERLEVEL");
inline const QString unitRelateUnitId = QStringLiteral("OVO_VQ_UNIT_RELATE_UNITID");
inline const QString unitUseSourceFormat = QStringLiteral("OVO_VQ_UNIT_USESOURCEFORMAT_APPLY");

// Set when they are exactly "1".
inline const QString unitCompatible = QStringLiteral("OVO_VQ_UNIT_COMPATIBLE");
inline const QString unitIsContentsTitle = QStringLiteral("OVO_VQ_UNIT_ISCONTENTSTITLE");
inline const QString unitHighlight = QStringLiteral("OVO_VQ_UNIT_HIGHLIGHT");

// Colours as decimal numbers 0xRRGGBB: of a plate behind the content, and what stands for a background that has no
// single one.
inline const QString unitSubstrateColor = QStringLiteral("OVO_VQ_UNIT_SUBSTRATE_COLOR");
inline const QString slideBackgroundSubstituteColor = QStringLiteral("OVO_VQ_SLIDE_BACKGROUND_SUBSTITUTE_COLOR");

// On the parts of a drawing of the user's while its slide is laid out anew: they are no ornaments.
inline const QString usersDrawing = QStringLiteral("OVO_VQ_USERS_DRAWING");

// Where a shape, slide or master comes from.
inline const QString templateCategory = QStringLiteral("OVO_VQ_TEMPLATE_CATEGORY");
inline const QString templateSubcategory = QStringLiteral("OVO_VQ_TEMPLATE_SUBCATEGORY");
inline const QString themeSubcategoryValue = QStringLiteral("29"); // a theme with the standard layouts
inline const QString templateIndex = QStringLiteral("OVO_VQ_TEMPLATE_INDEX");
inline const QString templateMarker = QStringLiteral("OVO_TEMPLATE"); // the shape of a master that has its tags
inline const QString tagVersion = QStringLiteral("OVO_VQ_TAG_VERSION");

// Diagrams.
inline const QString diagramGroupCode = QStringLiteral("OVO_VQ_DIAGRAM_GROUP_CODE");
inline const QString diagramUniqueId = QStringLiteral("OVO_VQ_DIAGRAM_UNIQUEID");
inline const QString diagramVersion = QStringLiteral("OVO_VQ_DIAGRAM_VERSION");
inline const QString diagramSubType = QStringLiteral("OVO_VQ_UNIT_DIAGRAM_SUBTYPE");
inline const QString diagramModelType = QStringLiteral("OVO_VQ_UNIT_DIAGRAM_MODELTYPE");
inline const QString deductionPreorderId = QStringLiteral("OVO_VQ_UNIT_DIAGRAM_DEDUCTION_PREORDER_ID");
inline const QString deductionPostorderId = QStringLiteral("OVO_VQ_UNIT_DIAGRAM_DEDUCTION_POSTORDER_ID");

// Number diagrams: shapes that show a value, and which of an item's values it is.
inline const QString isNumVisual = QStringLiteral("OVO_VQ_UNIT_DIAGRAM_ISNUMVISUAL");
inline const QString numValue = QStringLiteral("OVO_VQ_UNIT_DIAGRAM_NUM_VALUE");
inline const QString numVisualBindId = QStringLiteral("OVO_VQ_UNIT_DIAGRAM_NUMVISUAL_BIND_NUMID");

// How the value shows there. Lengths are points, colours numbers of theme colours.
inline const QString numVisualChangeModes = QStringLiteral("OVO_VQ_UNIT_DIAGRAM_NUMVISUAL_CHANGE_MODES");
inline const QString numVisualDirections = QStringLiteral("OVO_VQ_UNIT_DIAGRAM_NUMVISUAL_CHANGE_DIRECTIONS");
inline const QString numVisualMaxWidth = QStringLiteral("OVO_VQ_UNIT_DIAGRAM_NUMVISUAL_MAX_WIDTH");
inline const QString numVisualMaxHeight = QStringLiteral("OVO_VQ_UNIT_DIAGRAM_NUMVISUAL_MAX_HEIGHT");
inline const QString numVisualGradientDirection = QStringLiteral("OVO_VQ_UNIT_DIAGRAM_NUMVISUAL_GRADIENT_DIRECTION");
inline const QString numVisualMainColor = QStringLiteral("OVO_VQ_UNIT_DIAGRAM_NUM_VISUAL_MAIN_COLOR");
inline const QString numVisualSecondColor = QStringLiteral("OVO_VQ_UNIT_DIAGRAM_NUM_VISUAL_SECOND_COLOR");

// Shapes that keep their place beside this one: three lists of one length, joined by ';'.
inline const QString followerIds = QStringLiteral("OVO_VQ_UNIT_DIAGRAM_FOLLOW_CHANGE_POS_IDS");
inline const QString followerGaps =
    QStringLiteral("OVO_VQ_UNIT_DIAGRAM_FOLLOW_RELATIVE_POSTIONS"); // spelt so in all files
inline const QString followerSides = QStringLiteral("OVO_VQ_UNIT_DIAGRAM_FOLLOW_RELATIVE_DIRECTIONS");

// The list of colours that a diagram was given, and the theme colour that a fill stands for.
inline const QString diagramSchemeColorId = QStringLiteral("OVO_VQ_UNIT_DIAGRAM_SCHEMECOLOR_ID");
inline const QString fillSchemeColor = QStringLiteral("OVO_VQ_UNIT_FILL_FORE_SCHEMECOLOR_INDEX");

// Icons.
inline const QString iconFileId = QStringLiteral("OVO_VQ_UNIT_ICON_FILEID");
inline const QString iconStyle = QStringLiteral("OVO_VQ_UNIT_ICON_STYLE");
inline const QString iconFillStyle = QStringLiteral("OVO_VQ_UNIT_ICON_FILL_STYLE");
inline const QString iconIdentity = QStringLiteral("ICONGUID"); // shared by icons that are replaced together

// The example text that a template left in a shape: the text itself, or kind and length of a prompt.
inline const QString unitPresetText = QStringLiteral("OVO_VQ_UNIT_PRESET_TEXT");
inline const QString unitPresetTextIndex = QStringLiteral("OVO_VQ_UNIT_PRESET_TEXT_INDEX");
inline const QString unitPresetTextLength = QStringLiteral("OVO_VQ_UNIT_PRESET_TEXT_LEN");

// "0": the picture's frame keeps its proportions when its place changes.
inline const QString unitPictureClipFlag = QStringLiteral("OVO_VQ_UNIT_PICTURE_CLIP_FLAG");

// Shapes that belong to the picture with this id.
inline const QString creativeCropPictureId = QStringLiteral("OVO_VQ_UNIT_CREATIVECROP_PICSHAPE_ID");
inline const QString changeFlashPictureId = QStringLiteral("OVO_VQ_UNIT_CHANGEFLASHPICTURE_ID");

// The series of a chart that the design shows, from 0; the style of a text box, by its number.
inline const QString chartMajorSeries = QStringLiteral("OVO_VQ_UNIT_CHART_SERIES_MAJOR_INDEX");
inline const QString textBoxStyle = QStringLiteral("OVO_VQ_UNIT_TEXTBOXSTYLE_TYPE");

// How a picture fills the area that a template keeps for it, as JSON.
inline const QString fillAreaRule = QStringLiteral("OVO_VQ_CHIP_FILLAREA_FILL_RULE");

// The look that a table was given, as a decimal number.
inline const QString tableSkin = QStringLiteral("TABLE_SKINIDX");

// Which feature made a shape. Any value says so.
inline const QString tableBeautify = QStringLiteral("OVO_VQ_UNIT_TABLE_BEAUTIFY");
inline const QString placingPicture = QStringLiteral("OVO_VQ_UNIT_PLACING_PICTURE");
inline const QString mediaCoverFlag = QStringLiteral("OVO_VQ_MEDIACOVER_FLAG");
inline const QString timelineIdInGroup = QStringLiteral("OVO_VQ_UNIT_TIMELINE_IDINGROUP"); // its role in an item

// Animations from templates. A slide names the one that it has, and templates name theirs: the type tells how it is
// carried over.
inline const QString slideAnimationId = QStringLiteral("OVO_VQ_SLIDE_ANIMATION_ID");
inline const QString slideAnimationType = QStringLiteral("OVO_VQ_SLIDE_ANIMATION_TYPE");

// Shapes that an animation has added to others: the ids of the other side, joined by ';'.
inline const QString decorateShapeId = QStringLiteral("OVO_VQ_DECORATE_SHAPE_ID");
inline const QString decorationTargets = QStringLiteral("OVO_VQ_DECORATE_TAGETSHAPES_IDS"); // spelt so in all files

// Pictures that take turns, and slides whose numbers count.
inline const QString flashPictureRate = QStringLiteral("OVO_VQ_UNIT_FLASH_PICTURE_RATE");
inline const QString slideDynamicNumberType = QStringLiteral("OVO_VQ_SLIDE_NumDiagram_DynamicNumAnim_Type");
inline const QString slideDynamicNumberFlag = QStringLiteral("OVO_VQ_SLIDE_NumDiagram_DynamicNumAnim_Flag");

// Slides.
inline const QString slideType = QStringLiteral("OVO_VQ_SLIDE_TYPE");
inline const QString slideSubtype = QStringLiteral("OVO_VQ_SLIDE_SUBTYPE");
inline const QString slideIndex = QStringLiteral("OVO_VQ_SLIDE_INDEX");
inline const QString slideItemCount = QStringLiteral("OVO_VQ_SLIDE_ITEM_CNT");
inline const QString slideConstraint = QStringLiteral("OVO_VQ_SLIDE_CONSTRAINT");
inline const QString slideId = QStringLiteral("OVO_VQ_SLIDE_ID"); // holds the index of a template
inline const QString slideThemeId = QStringLiteral("OVO_VQ_SLIDE_THEME_ID");
inline const QString slideBackgroundKinds = QStringLiteral("OVO_VQ_SLIDE_BACKGROUND"); // those that suit it; JSON
inline const QString slideBackgroundType = QStringLiteral("OVO_VQ_SLIDE_BACKGROUND_TYPE");
inline const QString chipXid = QStringLiteral("OVO_VQ_CHIP_XID");

inline const QString slideThemeName = QStringLiteral("OVO_VQ_SLIDE_THEME_NAME");
// Slides with a timeline.
inline const QString timelineType = QStringLiteral("OVO_VQ_SLIDE_TIMELINE_TYPE");
inline const QString timelineEmphasis = QStringLiteral("OVO_VQ_SLIDE_TIMELINE_USEDEMPHASIS");
inline const QString timelineEmphasisStyle = QStringLiteral("OVO_VQ_SLIDE_TIMELINE_USEDEMPHASIS_STYLE");
inline const QString timelineColor = QStringLiteral("OVO_VQ_SLIDE_TIMELINE_USEDCOLOR");
inline const QString timelineMinimumItems = QStringLiteral("OVO_VQ_SLIDE_TIMELINE_MINITEMS");
inline const QString timelineMaximumItems = QStringLiteral("OVO_VQ_SLIDE_TIMELINE_MAXITEMS");

inline const QString unitTextPartId = QStringLiteral("OVO_VQ_UNIT_TEXT_PART_ID_V2"); // which sample text it follows
inline const QString slideDarkOrLight = QStringLiteral("OVO_VQ_SLIDE_BK_DARK_LIGHT");

// For a while only: how shapes are found again, and how they were stacked.
inline const QString shapeIdentity = QStringLiteral("VQ_BEAUTIFY_SHAPE_IDENTITY");
inline const QString zOrderFlag = QStringLiteral("VQ_BEAUTIFY_ZORDER_FLAG_TAG");

// On a table that has a highlighted row or column.
inline const QString tableEmphasis = QStringLiteral("TABLE_EMPHASIZE_UUID");
inline const QString tableEmphasisType = QStringLiteral("TABLE_EMPHASIZE_TYPE");

// On shapes of a slide that is away at a service: which shape of the open document it was.
inline const QString originalShape = QStringLiteral("REFSHAPE");
inline const QString originalShapeId = QStringLiteral("LU_OLD_SHAPE_ID");
inline const QString shapeGuid = QStringLiteral("MH_SHAPE_GUID"); // what the content tree calls it
inline const QString replacingFeature = QStringLiteral("FEATURENAME");

} // namespace TagKey
