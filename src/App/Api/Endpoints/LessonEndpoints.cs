namespace Vesk.App.Api;

/// <summary>Hash of the instrument's chord rules.</summary>
public sealed class Http_getHashByInstrumentName : HttpOperate<Json_getHashByInstrumentName>
{
    public string instrumentName = "";
    public bool _needToWaitReturnData;

    public override string URL => "chordRule/getHashByInstrumentName";
    public override bool needToWaitReturnData => _needToWaitReturnData;
}

/// <summary>Chord rules (fret and finger pairs) of an instrument.</summary>
public sealed class Http_chord : HttpOperate<Json_chord>
{
    public string instrumentName = "";
    public bool _needToWaitReturnData;

    public override string URL => "chordRule/listByInstrumentName";
    public override bool needToWaitReturnData => _needToWaitReturnData;
}

/// <summary>The courses of a map with their enabled state.</summary>
public sealed class Http_listByMapIdWithUnlock : HttpOperate<Json_listByMapIdWithUnlock>
{
    public string mapId = "";
    public string userId = "";

    public override string URL => "course/listByMapIdWithUnlock";
}

/// <summary>One course with its lessons.</summary>
public sealed class Http_listOneWithUnlock : HttpOperate<Json_listOneWithUnlock>
{
    public string courseId = "";
    public string userId = "";

    public override string URL => "course/listOneWithUnlock";
}

/// <summary>Marks a lesson guide video as watched.</summary>
public sealed class Http_ReadGuide : HttpOperate<Json_ReadGuide>
{
    public string staticFileId = "";
    public string userId = "";

    public override string URL => "course/readGuide";
    public override bool isPost => true;
    public override bool mustArrive => true;
    public override bool needToWaitReturnData => false;
}

/// <summary>All levels with their courses.</summary>
public sealed class Http_Levels : HttpOperate<Json_Levels>
{
    public override string URL => "level/list";
}

/// <summary>Downloads a scrambled lesson file.</summary>
public sealed class Http_downloadEncoded : HttpOperate<BinaryData>
{
    public string staticFileId = "";

    public override string URL => "staticFile/downloadStaticFileE";
}

/// <summary>A time-limited address of a video.</summary>
public sealed class Http_videoWithProtectedURL : HttpOperate<Json_videoWithProtectedURL>
{
    public string staticFileId = "";
    public string expTime = "30";
    public string tunerVideoMode = "";
    public string navigationVideoMode = "";

    bool isQuiet;

    public override string URL => "staticFile/videoWithProtectedURL";
    public override bool needToWaitReturnData => !isQuiet;

    /// <summary>Asks for a video that a screen can do without: any failure gives the empty address, and no box.</summary>
    public void SendQuietly(Action<string> onAddress)
    {
        isQuiet = true;
        SetHttpErrorHandle(_ => onAddress(""));
        SetOnNetError(() => onAddress(""));
        Send(reply => onAddress(reply.protectedUrl));
    }
}

/// <summary>The details and files of one lesson; the record depends on the lesson's kind.</summary>
public sealed class Http_listOneLessonByLessonInfo<T> : HttpOperate<T> where T : class, new()
{
    public string lessonId = "";
    public string lessonType = "";
    public string userId = "";

    public override string URL => "course/listOneLessonByLessonInfo/";
}

/// <summary>The key of the scrambled lesson files.</summary>
public sealed class Http_GetEnK : HttpOperate<NullData_K>
{
    public override string URL => "staticFile/createOneLog";
    public override bool needToWaitReturnData => false;
}
