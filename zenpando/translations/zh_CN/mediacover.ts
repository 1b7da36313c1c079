<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>change media cover</source>
        <comment>ZenPando_ChangeMediaCover</comment>
        <translation>更改视频封面</translation>
    </message>
    <message>
        <source>mask meidia</source>
        <comment>ZenPando_MaskMeidia</comment>
        <translation>播放按钮</translation>
    </message>
    <message>
        <source>reset meidia</source>
        <comment>ZenPando_ResetMeidia</comment>
        <translation>重置视频封面</translation>
    </message>
    <message>
        <source>The video's first picture can't be read</source>
        <translation>无法读取视频首帧</translation>
    </message>
</context>
<context>
    <name>KxBeautifyMediaCover</name>
    <message>
        <source>set media cover success</source>
        <translation>视频封面设置成功</translation>
    </message>
</context>
<context>
    <name>pando_pandouil</name>
    <message>
        <source>Reset Cover</source>
        <translation>重置封面</translation>
    </message>
    <message>
        <source>Play Button</source>
        <translation>播放按钮</translation>
    </message>
    <message>
        <source>Video Cover</source>
        <translation>视频封面</translation>
    </message>
</context>
</TS>
