<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>All Pictures(*.jpg;*.jpeg;*.jpe;*.png;*.bmp;*.gif;*.tif;*.tiff)|*.jpg;*.jpeg;*.jpe;*.png;*.bmp;*.gif;*.tif;*.tiff</source>
        <translation>所有图片(*.jpg;*.jpeg;*.jpe;*.png;*.bmp;*.gif;*.tif;*.tiff)|*.jpg;*.jpeg;*.jpe;*.png;*.bmp;*.gif;*.tif;*.tiff</translation>
    </message>
    <message>
        <source>JPEG File InterChange Format(*.jpg;*.jpeg;*.jpe)|*.jpg;*.jpeg;*.jpe</source>
        <translation>JPEG 文件交换格式(*.jpg;*.jpeg;*.jpe)|*.jpg;*.jpeg;*.jpe</translation>
    </message>
    <message>
        <source>Portable Network Graphics(*.png)|*.png</source>
        <translation>可移植网络图形(*.png)|*.png</translation>
    </message>
    <message>
        <source>Windows Bitmap(*.bmp)|*.bmp</source>
        <translation>Windows 位图(*.bmp)|*.bmp</translation>
    </message>
    <message>
        <source>Graphics Interchange Format(*.gif)|*.gif</source>
        <translation>图形交换格式(*.gif)|*.gif</translation>
    </message>
    <message>
        <source>Tag Image File Format(*.tif;*.tiff)|*.tif;*.tiff</source>
        <translation>标记图像文件格式(*.tif;*.tiff)|*.tif;*.tiff</translation>
    </message>
    <message>
        <source>All Pictures(*.emf;*.wmf;*.jpg;*.jpeg;*.jpe;*.png;*.bmp;*.gif;*.tif;*.tiff)|*.emf;*.wmf;*.jpg;*.jpeg;*.jpe;*.png;*.bmp;*.gif;*.tif;*.tiff</source>
        <translation>所有图片(*.emf;*.wmf;*.jpg;*.jpeg;*.jpe;*.png;*.bmp;*.gif;*.tif;*.tiff)|*.emf;*.wmf;*.jpg;*.jpeg;*.jpe;*.png;*.bmp;*.gif;*.tif;*.tiff</translation>
    </message>
    <message>
        <source>Windows Enhanced Metafile(*.emf)|*.emf</source>
        <translation>Windows 增强型图元文件(*.emf)|*.emf</translation>
    </message>
    <message>
        <source>Windows Metafile(*.wmf)|*.wmf</source>
        <translation>Windows 图元文件(*.wmf)|*.wmf</translation>
    </message>
    <message>
        <source>Select Picture</source>
        <translation>选择图片</translation>
    </message>
    <message>
        <source>Insert Diagram</source>
        <translation>插入图示</translation>
    </message>
    <message>
        <source>Add Item</source>
        <translation>添加项目</translation>
    </message>
    <message>
        <source>beautify special document</source>
        <translation>美化文档</translation>
    </message>
    <message>
        <source>change diagram style</source>
        <translation>更改图示样式</translation>
    </message>
    <message>
        <source>change diagram num</source>
        <translation>更改图示项数</translation>
    </message>
    <message>
        <source>intelligent layout</source>
        <translation>智能排版</translation>
    </message>
    <message>
        <source>BeautifySingleSlide</source>
        <translation>单页美化</translation>
    </message>
    <message>
        <source>ChangeTheme</source>
        <translation>更换主题</translation>
    </message>
    <message>
        <source>change layout</source>
        <translation>更改版式</translation>
    </message>
</context>
</TS>
