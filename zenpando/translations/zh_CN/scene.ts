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
    <message>
        <source>Style: the same words as another kind of diagram</source>
        <translation>样式：用相同的文字换一种图示</translation>
    </message>
    <message>
        <source>Items: the same diagram with more or fewer items</source>
        <translation>项目：增加或减少图示中的项目</translation>
    </message>
    <message>
        <source>Layout: another arrangement for what stands on the slide</source>
        <translation>版式：为幻灯片内容更换排版</translation>
    </message>
</context>
<context>
    <name>KxSceneTips</name>
    <message>
        <source>Use immediately</source>
        <translation>立即使用</translation>
    </message>
    <message>
        <source>Insert a timeline</source>
        <translation>插入时间轴</translation>
    </message>
    <message>
        <source>Bring this cover to life</source>
        <translation>让封面动起来</translation>
    </message>
    <message>
        <source>Insert a number diagram</source>
        <translation>插入数字图示</translation>
    </message>
    <message>
        <source>Let this number count up</source>
        <translation>让数字滚动起来</translation>
    </message>
</context>
<context>
    <name>pando_pandouil</name>
    <message>
        <source>Edit Design</source>
        <translation>编辑设计</translation>
    </message>
    <message>
        <source>Number Diagram</source>
        <translation>数字图示</translation>
    </message>
    <message>
        <source>Timeline</source>
        <translation>时间轴</translation>
    </message>
</context>
</TS>
