<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>change flash picture</source>
        <comment>ZenPando_ChangeFlashPicture</comment>
        <translation>调整轮播图片顺序</translation>
    </message>
    <message>
        <source>change flash mode</source>
        <comment>ZenPando_ChangeFlashMode</comment>
        <translation>更改轮播切换方式</translation>
    </message>
    <message>
        <source>change flash time</source>
        <comment>ZenPando_ChangeFlashTime</comment>
        <translation>更改轮播次数</translation>
    </message>
    <message>
        <source>other flash picture</source>
        <comment>ZenPando_OtherFlashPicture</comment>
        <translation>更换图片轮播</translation>
    </message>
</context>
<context>
    <name>pando_pandouil</name>
    <message>
        <source>Flash Picture</source>
        <translation>图片轮播</translation>
    </message>
    <message>
        <source>Add Flash Picture</source>
        <comment>PndAddFlashPicture</comment>
        <translation>添加轮播图片</translation>
    </message>
    <message>
        <source>Delete Flash Picture</source>
        <comment>PndDeleteFlashPicture</comment>
        <translation>删除轮播图片</translation>
    </message>
    <message>
        <source>Switching Speed</source>
        <comment>PndSwitchingSpeed</comment>
        <translation>更改轮播速度</translation>
    </message>
    <message>
        <source>Set Multipicture Rotation</source>
        <comment>PndSetMultiPictureRotation</comment>
        <translation>图片轮播</translation>
    </message>
</context>
<context>
    <name>KxPandoFlashPictureTips</name>
    <message>
        <source>flash picture one key beautify</source>
        <translation>图片较多？让它们轮流展示。</translation>
    </message>
</context>
<context>
    <name>KxFlashPictureJsApi</name>
    <message>
        <source>animated after application</source>
        <translation>应用后即可播放动画</translation>
    </message>
</context>
</TS>
