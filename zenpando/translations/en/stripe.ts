<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>apply stripe enumeration</source>
        <comment>ZenPando_ApplyStripeEnumeration</comment>
        <translation>Animate Items</translation>
    </message>
    <message>
        <source>change diagram color</source>
        <comment>ZenPando_ChangeDiagramColor</comment>
        <translation>Change Diagram Colors</translation>
    </message>
</context>
<context>
    <name>KStripeEnumerationDataService</name>
    <message>
        <source>You need to play slides to see the effect</source>
        <translation>Start the slide show to see this animation.</translation>
    </message>
</context>
<context>
    <name>KxStripeEnumerationJsApi</name>
    <message>
        <source>changeCnt</source>
        <translation>Change Number of Items</translation>
    </message>
    <message>
        <source>changeColor</source>
        <translation>Change Colors</translation>
    </message>
    <message>
        <source>changeStyle</source>
        <translation>Change Style</translation>
    </message>
</context>
</TS>
