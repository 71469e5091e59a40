namespace Vesk.App.Store;

/// <summary>What the store sells to the signed-in learner, and what they own.</summary>
static class StoreCatalogue
{
    public static void NeedCatalogue(this Panel screen, Action<Json_ListAllProducts> onReply) =>
        screen.Need(new Http_ListAllProducts { userId = ServerInterface.getUserId() }, onReply);

    /// <summary>Takes a package to the till. Once it is the learner's, the screen gives way to what they bought.</summary>
    public static void Buy(this Panel screen, Json_giftBagProduct product) =>
        TestTill.Buy(product.productId, product.name, product.Price, () =>
        {
            var users = VeskApplication.instance.userManager;
            var canvas = VeskApplication.instance.canvasManager;
            // The store may have been closed meanwhile, and opened anew.
            if ((screen.IsDestroyed ? GiftBagPanel.Instance : screen) is not { } shop)
                return;
            shop.PopMe();
            GlobalData.ToTeacherQR = true;
            canvas.PushPanel(VeskPanel.NewPurchaseAfterPanel);
            if (users.IsUnboundVisitor)
                canvas.PushPanel(VeskPanel.VisitorModePointOutPanel);
        });
}
