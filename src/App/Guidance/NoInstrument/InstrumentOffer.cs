using Vesk.App.Store;

namespace Vesk.App.Guidance;

/// <summary>Leads a learner who has no instrument to the store, which sells them on the mainland only.</summary>
static class InstrumentOffer
{
    const string Source = "我还没有乐器触发的礼包弹窗-第一首歌";

    public static void Open()
    {
        if (!AppConst.IsRegion_CN || GlobalData.InAppReview)
            return;
        GiftBagPanel.Open(StoreWish.Instrument);
        TallyoSender.Send_Event_Key_Value(TallyoEventID.Package, "passiveAccess", Source);
        LogSender.Send_Pakage($"{Source}-{GlobalData.CurrentCourseGrade}", "被动访问");
    }
}
