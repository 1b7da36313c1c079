<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>full beautify tidy layout</source>
        <comment>ZenPando_FullBeautify_TidyLayout</comment>
        <translation>全文美化：整理布局</translation>
    </message>
    <message>
        <source>full beautify change skin</source>
        <comment>ZenPando_FullBeautify_ChangeSkin</comment>
        <translation>全文美化：更换皮肤</translation>
    </message>
    <message>
        <source>full beautify change font</source>
        <comment>ZenPando_FullBeautify_ChangeFont</comment>
        <translation>全文美化：更换字体</translation>
    </message>
    <message>
        <source>full beautify change color</source>
        <comment>ZenPando_FullBeautify_ChangeColor</comment>
        <translation>全文美化：更换配色</translation>
    </message>
    <message>
        <source>insert slide</source>
        <comment>ZenPando_InsertSlide</comment>
        <translation>插入幻灯片</translation>
    </message>
</context>
</TS>
