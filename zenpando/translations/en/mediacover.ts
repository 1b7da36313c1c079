<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>change media cover</source>
        <comment>ZenPando_ChangeMediaCover</comment>
        <translation>Video Cover</translation>
    </message>
    <message>
        <source>mask meidia</source>
        <comment>ZenPando_MaskMeidia</comment>
        <translation>Play Button</translation>
    </message>
    <message>
        <source>reset meidia</source>
        <comment>ZenPando_ResetMeidia</comment>
        <translation>Reset Cover</translation>
    </message>
</context>
<context>
    <name>KxBeautifyMediaCover</name>
    <message>
        <source>set media cover success</source>
        <translation>The cover has changed</translation>
    </message>
    <message>
        <source>请输入封面文字内容</source>
        <translation>Enter a caption</translation>
    </message>
</context>
</TS>
