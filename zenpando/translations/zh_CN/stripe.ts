<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>apply stripe enumeration</source>
        <comment>ZenPando_ApplyStripeEnumeration</comment>
        <translation>为项目添加动画</translation>
    </message>
    <message>
        <source>change diagram color</source>
        <comment>ZenPando_ChangeDiagramColor</comment>
        <translation>更改图示颜色</translation>
    </message>
</context>
<context>
    <name>KStripeEnumerationDataService</name>
    <message>
        <source>You need to play slides to see the effect</source>
        <translation>此动画需在放映幻灯片时查看效果。</translation>
    </message>
</context>
<context>
    <name>KxStripeEnumerationJsApi</name>
    <message>
        <source>changeCnt</source>
        <translation>更改项目数量</translation>
    </message>
    <message>
        <source>changeColor</source>
        <translation>更改颜色</translation>
    </message>
    <message>
        <source>changeStyle</source>
        <translation>更改样式</translation>
    </message>
</context>
</TS>
