<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>insert timeline</source>
        <comment>ZenPando_InsertTimeline</comment>
        <translation>Insert Timeline</translation>
    </message>
    <message>
        <source>change timeline</source>
        <comment>ZenPando_ChangeTimeline</comment>
        <translation>Change Timeline</translation>
    </message>
    <message>
        <source>change timeline color</source>
        <comment>ZenPando_ChangeTimeLineColor</comment>
        <translation>Change Timeline Colors</translation>
    </message>
    <message>
        <source>change emphasis</source>
        <comment>ZenPando_ChangeEmphasis</comment>
        <translation>Change Emphasis</translation>
    </message>
    <message>
        <source>apply to set emphasis</source>
        <translation>Click to apply it, with its emphasis</translation>
    </message>
    <message>
        <source>insert numDgm</source>
        <comment>ZenPando_InsertNumDgm</comment>
        <translation>Insert Number Diagram</translation>
    </message>
    <message>
        <source>set numDgm icon</source>
        <comment>ZenPando_SetNumDgmIcon</comment>
        <translation>Change Icon</translation>
    </message>
    <message>
        <source>set numDgm item count</source>
        <comment>ZenPando_SetNumDgmItemCnt</comment>
        <translation>Change Number of Items</translation>
    </message>
    <message>
        <source>set numDgm num</source>
        <comment>ZenPando_SetNumDgmNum</comment>
        <translation>Change Value</translation>
    </message>
    <message>
        <source>set numDgm icon style</source>
        <comment>ZenPando_SetNumDgmIconStyle</comment>
        <translation>Change Icon Style</translation>
    </message>
    <message>
        <source>set dynamicNumAnim flag</source>
        <comment>ZenPando_SetDynamicNumAnimFlag</comment>
        <translation>Animate Numbers</translation>
    </message>
    <message>
        <source>set dynamicNumAnimSeq type</source>
        <comment>ZenPando_SetDynamicNumAnimSeqType</comment>
        <translation>Change Animation Order</translation>
    </message>
</context>
</TS>
