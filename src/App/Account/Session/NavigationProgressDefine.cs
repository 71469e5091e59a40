namespace Vesk.App.Account;

/// <summary>The one-time steps of guidance that are recorded for a user.</summary>
[Scriptable]
public static class NavigationProgressDefine
{
    public const string flow1 = nameof(flow1);
    public const string flowMusicality = nameof(flowMusicality);
    public const string toppanel = nameof(toppanel);
    public const string playmap1 = nameof(playmap1);
    public const string practicemap1 = nameof(practicemap1);
    public const string studymap1 = nameof(studymap1);
    public const string practice2 = nameof(practice2);
    public const string practice3 = nameof(practice3);
    public const string practice4 = nameof(practice4);
    public const string practice5 = nameof(practice5);
    public const string practice6 = nameof(practice6);
    public const string upractice2 = nameof(upractice2);
    public const string upractice3 = nameof(upractice3);
    public const string upractice4 = nameof(upractice4);
    public const string upractice5 = nameof(upractice5);
    public const string upractice6 = nameof(upractice6);
    public const string upractice7 = nameof(upractice7);
    public const string practicemode1 = nameof(practicemode1);
    public const string MAXFAILEDpracticemode = nameof(MAXFAILEDpracticemode);
    public const string practiceMissFirst = nameof(practiceMissFirst);
    public const string practiceMissSecond = nameof(practiceMissSecond);
    public const string practiceVideo = nameof(practiceVideo);
    public const string practiceshowgift = nameof(practiceshowgift);
    public const string showMusicality = nameof(showMusicality);
    public const string manuaTuning = nameof(manuaTuning);
    public const string bubbleTuning = nameof(bubbleTuning);
    public const string lessonVideoGuitar = nameof(lessonVideoGuitar);
    public const string lessonVideoUkulele = nameof(lessonVideoUkulele);
    public const string firstchangeintermediate = nameof(firstchangeintermediate);
    public const string firstPackageStudyGuitarPrimary = nameof(firstPackageStudyGuitarPrimary);
    public const string firstPackageStudyUkulelePrimary = nameof(firstPackageStudyUkulelePrimary);
    public const string recommendation1 = nameof(recommendation1);
    public const string recommendation2 = nameof(recommendation2);
    public const string signIn = nameof(signIn);
    public const string task = nameof(task);
    public const string studyMapGift = nameof(studyMapGift);
    public const string studyMapTeaching = nameof(studyMapTeaching);
    public const string tallyoGuideTopPanel = nameof(tallyoGuideTopPanel);
    public const string tallyoGuideStudyMapPanel = nameof(tallyoGuideStudyMapPanel);
    public const string tallyoGuideStudyLesson = nameof(tallyoGuideStudyLesson);
    public const string tallyoGuidePlanEntry = nameof(tallyoGuidePlanEntry);
    public const string tallyoGuidePlanPanel = nameof(tallyoGuidePlanPanel);
    public const string tallyoGuidePracticeMapPanel = nameof(tallyoGuidePracticeMapPanel);
    public const string tallyoGuidePracticeLesson = nameof(tallyoGuidePracticeLesson);
    public const string tallyoGuideSongBookMapPanel = nameof(tallyoGuideSongBookMapPanel);
    public const string tallyoGuideNewMoviePanel = nameof(tallyoGuideNewMoviePanel);
    public const string tallyoGuideFirstVideo = nameof(tallyoGuideFirstVideo);
    public const string tallyoGuideFirstMiss = nameof(tallyoGuideFirstMiss);
    public const string tallyoGuideFirstMissGuideButton = nameof(tallyoGuideFirstMissGuideButton);
    public const string tallyoGuideTunerPanel = nameof(tallyoGuideTunerPanel);
    public const string tallyoGuideTunerDemonstration = nameof(tallyoGuideTunerDemonstration);
    public const string tallyoGuideTunerManual = nameof(tallyoGuideTunerManual);
    public const string tallyoGuideTunerFinish = nameof(tallyoGuideTunerFinish);
    public const string tallyoGuideTunerTeacherFirst = nameof(tallyoGuideTunerTeacherFirst);
    public const string tallyoGuideTunerTeacherSecond = nameof(tallyoGuideTunerTeacherSecond);
}
