<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>set numDgm color</source>
        <comment>ZenPando_SetNumDgmColor</comment>
        <translation>更改图示颜色</translation>
    </message>
    <message>
        <source>demo animation</source>
        <comment>ZenPando_DemoAnimation</comment>
        <translation>添加动画</translation>
    </message>
    <message>
        <source>clean animation</source>
        <comment>ZenPando_CleanAnimation</comment>
        <translation>删除动画</translation>
    </message>
</context>
</TS>
