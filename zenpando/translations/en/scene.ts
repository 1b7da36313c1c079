<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>set numDgm color</source>
        <comment>ZenPando_SetNumDgmColor</comment>
        <translation>Change Diagram Colors</translation>
    </message>
    <message>
        <source>demo animation</source>
        <comment>ZenPando_DemoAnimation</comment>
        <translation>Animate</translation>
    </message>
    <message>
        <source>clean animation</source>
        <comment>ZenPando_CleanAnimation</comment>
        <translation>Remove Animation</translation>
    </message>
</context>
</TS>
