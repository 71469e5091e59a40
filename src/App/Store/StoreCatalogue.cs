namespace Vesk.App.Store;

/// <summary>What the store sells to the signed-in learner, and what they own.</summary>
static class StoreCatalogue
{
    public static void NeedCatalogue(this Panel screen, Action<Json_ListAllProducts> onReply) =>
        screen.Need(new Http_ListAllProducts { userId = ServerInterface.getUserId() }, onReply);
}
