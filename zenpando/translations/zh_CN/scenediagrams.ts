<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>insert timeline</source>
        <comment>ZenPando_InsertTimeline</comment>
        <translation>插入时间轴</translation>
    </message>
    <message>
        <source>change timeline</source>
        <comment>ZenPando_ChangeTimeline</comment>
        <translation>更改时间轴</translation>
    </message>
    <message>
        <source>change timeline color</source>
        <comment>ZenPando_ChangeTimeLineColor</comment>
        <translation>更改时间轴颜色</translation>
    </message>
    <message>
        <source>change emphasis</source>
        <comment>ZenPando_ChangeEmphasis</comment>
        <translation>更改强调</translation>
    </message>
    <message>
        <source>apply to set emphasis</source>
        <translation>点击应用后显示强调效果</translation>
    </message>
    <message>
        <source>insert numDgm</source>
        <comment>ZenPando_InsertNumDgm</comment>
        <translation>插入数字图示</translation>
    </message>
    <message>
        <source>set numDgm icon</source>
        <comment>ZenPando_SetNumDgmIcon</comment>
        <translation>更换图标</translation>
    </message>
    <message>
        <source>set numDgm item count</source>
        <comment>ZenPando_SetNumDgmItemCnt</comment>
        <translation>更改项目数量</translation>
    </message>
    <message>
        <source>set numDgm num</source>
        <comment>ZenPando_SetNumDgmNum</comment>
        <translation>更改数值</translation>
    </message>
    <message>
        <source>set numDgm icon style</source>
        <comment>ZenPando_SetNumDgmIconStyle</comment>
        <translation>更改图标样式</translation>
    </message>
    <message>
        <source>set dynamicNumAnim flag</source>
        <comment>ZenPando_SetDynamicNumAnimFlag</comment>
        <translation>数字动画</translation>
    </message>
    <message>
        <source>set dynamicNumAnimSeq type</source>
        <comment>ZenPando_SetDynamicNumAnimSeqType</comment>
        <translation>更改动画顺序</translation>
    </message>
</context>
<context>
    <name>pando_pandouil</name>
    <message>
        <source>Diagrams</source>
        <translation>图示</translation>
    </message>
    <message>
        <source>Items</source>
        <translation>项目</translation>
    </message>
    <message>
        <source>Style</source>
        <translation>样式</translation>
    </message>
</context>
</TS>
