/*
 * Tests the gift shop over the server's HTTP interface, from the cart through checkout to payment,
 * and what each step does to biscuits, stock and order status. xUnit builds a new instance for
 * each test, so the constructor's 400 biscuits are the starting balance each time. Add fills the
 * cart, CheckOut turns it into an order with a payment token, Pay spends that token, and Status,
 * Biscuits and Gifts read back the effect. Checkout itself takes neither biscuits nor stock; both
 * move only when a payment succeeds.
 */
namespace Vesk.Server.Tests;

public class ExchangeTests : ServerTest
{
    // Places in the list of gifts. The picks cost 60 biscuits, the capo 180, the last shirt 320.
    const int Picks = 0;
    const int Capo = 1;
    const int Shirt = 7;

    public ExchangeTests() => Server.Backstage.Credit(App.UserId, pickCoins: 0, biscuits: 400);

    [Fact]
    public void The_cart_holds_one_of_each_gift_that_is_in_stock()
    {
        // The other learner buys the last shirt first, so App's attempt to add one below leaves
        // its cart without it.
        var other = Install().SignIn();
        Server.Backstage.Credit(other.UserId, pickCoins: 0, biscuits: 400);
        Add(other, Shirt);
        Pay(other, CheckOut(other).Payload);

        // Capo is sent twice and ahead of Picks, but Cart reads places in list order, so the
        // result is 0, 1.
        Assert.Equal([Picks, Capo], Cart(Add(App, Capo, Picks, Capo, Shirt)));
        Assert.Empty(Cart(Gifts(Install().SignIn())));

        var productId = Gifts(App)[Capo].Text("productId");
        Assert.Equal([Picks], Cart(App.Post("warehouse/product/removeOneProductFromCart", new { productId }).List("products")));
        Assert.Empty(Cart(App.Post("warehouse/product/removeAllProductsFromCart").List("products")));

        Write("media/pictures/goods-capo.png", "capo");
        Assert.Equal("capo", App.Fetch(Gifts(App)[Capo].Text("image")).Body);
    }

    [Fact]
    public void Paying_takes_biscuits_and_stock_once_and_only_those_gifts_from_the_cart()
    {
        var stock = Add(App, Capo)[Capo].Int("inventory");
        // The order is fixed here, before Picks go into the cart, which is why paying it must
        // leave Picks behind.
        var checkout = CheckOut(App).Payload;
        App.Post("address/createOne", new { orderId = checkout.Text("order._id"), name = "小雨" });
        Add(App, Picks);
        Assert.Equal(8, checkout.Int("subtotal"));
        Assert.Equal("created", Status(App, checkout));
        Assert.Equal(400, Biscuits(App));

        Assert.Equal("succeeded", Pay(App, checkout, "once").Payload.Text("order.orderStatus"));
        Restart();
        // The same request id is answered with 200 even after a restart, while a payment without
        // that id is refused because the order is already paid.
        Assert.Equal(200, Pay(App, checkout, "once").Status);
        Assert.Equal(ErrorCodes.AlreadyDone, Pay(App, checkout).Code);

        Assert.Equal("succeeded", Status(App, checkout));
        // 400 - 180 = 220: three payment calls took the price of one capo.
        Assert.Equal(220, Biscuits(App));
        Assert.Equal(stock - 1, Gifts(App)[Capo].Int("inventory"));
        Assert.Equal([Picks], Cart(Gifts(App)));
        Assert.Equal("小雨", App.Get("warehouse/product/listAll").Text("address.name"));

        // Deleting the account must not put the sold capo back in stock.
        App.Post("user/applyForDeletion");
        Assert.Equal(stock - 1, Gifts(Install().SignIn())[Capo].Int("inventory"));
    }

    [Fact]
    public void Checkout_needs_a_cart_and_enough_biscuits()
    {
        Assert.Equal(ErrorCodes.NotEnough, CheckOut(App).Code);
        // 320 + 60 = 380 fits into 400. Checkout leaves the cart as it is, so the capo added later
        // makes it 560, which is too much.
        Add(App, Shirt, Picks);
        Assert.Null(CheckOut(App).Code);
        Assert.Equal(ErrorCodes.BadRequest, CheckOut(App, "cash").Code);
        Add(App, Capo);
        Assert.Equal(ErrorCodes.NotEnough, CheckOut(App).Code);
    }

    [Fact]
    public void The_same_cart_gives_the_same_order_with_a_new_token()
    {
        Add(App, Picks);
        var first = CheckOut(App).Payload;
        var second = CheckOut(App).Payload;
        Assert.Equal(first.Text("order._id"), second.Text("order._id"));
        Assert.True(second.Bool("order.isFromRestore"));
        // Restoring the order replaced its token, so the one from the first checkout no longer
        // finds anything.
        Assert.Equal(ErrorCodes.NotFound, Pay(App, first).Code);

        // The till may stay open, or the payment may be on its way, for hours.
        var paymentToken = CheckOut(App, "wechat").Payload.Text("infoToInitPayment.prepayid");
        Server.AdvanceClock(TimeSpan.FromHours(3));
        App.Post("warehouse/order/payOne", new { paymentToken });
        Assert.Equal("succeeded", Status(App, first));

        // The cart has the same content as before, but the earlier order is paid, so a new one
        // must be made.
        Add(App, Picks);
        Assert.False(CheckOut(App).Payload.Bool("order.isFromRestore"));
    }

    [Fact]
    public void An_order_whose_biscuits_have_been_spent_is_closed_for_good()
    {
        Add(App, Shirt);
        var shirt = CheckOut(App).Payload;
        App.Post("warehouse/product/removeAllProductsFromCart");
        // Buying the capo leaves 400 - 180 = 220 biscuits, too few for the 320 of the shirt order
        // that is still open.
        Add(App, Capo);
        Assert.Null(Pay(App, CheckOut(App).Payload).Code);

        Assert.Equal(ErrorCodes.NotEnough, Pay(App, shirt).Code);
        Assert.Equal("closed", Status(App, shirt));

        // With 220 + 400 = 620 the learner could afford the shirt again, yet the closed order
        // stays closed and takes neither biscuits nor stock.
        Server.Backstage.Credit(App.UserId, pickCoins: 0, biscuits: 400);
        Assert.Equal(ErrorCodes.AlreadyDone, Pay(App, shirt).Code);
        Assert.Equal(620, Biscuits(App));
        Assert.Equal(1, Gifts(App)[Shirt].Int("inventory"));
    }

    [Fact]
    public void Of_two_learners_who_pay_for_the_last_gift_one_gets_it()
    {
        TestClient[] apps = [App, Install().SignIn()];
        Server.Backstage.Credit(apps[1].UserId, pickCoins: 0, biscuits: 400);
        Array.ForEach(apps, app => Add(app, Shirt));
        // ToList makes both checkouts happen here, one after the other, so that only the payments
        // below compete. Without it, each later pass over the query would check out again.
        var orders = apps.Select(app => (App: app, Checkout: CheckOut(app).Payload)).ToList();

        orders.AsParallel().ForAll(order => Pay(order.App, order.Checkout));

        // Either learner may win, so the pairs are sorted before comparing. The loser keeps 400
        // biscuits, the winner has 400 - 320 = 80.
        Assert.Equal(
            [("closed", 400), ("succeeded", 80)],
            orders.Select(order => (Status(order.App, order.Checkout), Biscuits(order.App))).Order());
        // The loser still has enough biscuits for the shirt, so it is the missing stock that stops
        // this checkout.
        Assert.All(apps, app => Assert.Equal(ErrorCodes.NotEnough, CheckOut(app).Code));
    }

    [Fact]
    public void An_order_paid_twice_at_the_same_moment_takes_and_gives_once()
    {
        Add(App, Picks);
        var checkout = CheckOut(App).Payload;

        // The explicit degree lets four payments overlap even on a machine with fewer cores, and
        // ToList waits for them all.
        var codes = new[] { 1, 2, 3, 4 }.AsParallel().WithDegreeOfParallelism(4).Select(_ => Pay(App, checkout).Code).ToList();

        Assert.Equal(1, codes.Count(code => code is null));
        Assert.Equal(340, Biscuits(App));
        Assert.Equal(["彩色拨片 1"], Received());

        // Picks are now bought a second time in a separate order. The list adds up counts per gift
        // over paid orders, hence one entry with 2.
        Add(App, Capo);
        Pay(App, CheckOut(App).Payload);
        Add(App, Picks);
        Pay(App, CheckOut(App).Payload);
        CheckOut(App);
        Assert.Equal(["彩色拨片 2", "变调夹 1"], Received());

        IEnumerable<string> Received() =>
            App.Get("warehouse/order/listAllPeripheraMerchandiseOrders", new { appName = "guitar", succeededOnly = true })
                .List("productsForGuitarCompatibility").Select(each => $"{each.Text("product.title")} {each.Int("count")}");
    }

    [Fact]
    public void Another_learner_can_neither_pay_nor_see_an_order()
    {
        Add(App, Picks);
        var checkout = CheckOut(App).Payload;
        var other = Install().SignIn();

        Assert.Equal(ErrorCodes.Forbidden, Pay(other, checkout).Code);
        Assert.Equal(
            ErrorCodes.Forbidden,
            other.TryGet("warehouse/order/checkOrderStatus", new { orderId = checkout.Text("order.orderId") }).Code);
        Assert.Equal("created", Status(App, checkout));
    }

    [Fact]
    public void The_payment_page_pays_only_through_its_own_button()
    {
        // The region is set before checkout because the page is expected in traditional
        // characters.
        App.Region = "TW";
        Add(App, Capo);
        var checkout = CheckOut(App, "wechatNative").Payload;
        var link = checkout.Text("infoToInitPayment.codeURL");
        Answer Press(string origin) =>
            App.Send(new HttpRequestMessage(HttpMethod.Post, link) { Headers = { { "Origin", origin } } });

        var page = App.Fetch(link);
        Assert.Equal("text/html", page.ContentType);
        Assert.All(["移調夾", "不會扣款", "<button>"], part => Assert.Contains(part, page.Body));
        Assert.Equal(403, Press("https://example.com").Status);
        Assert.Equal("created", Status(App, checkout));

        // Scheme, host and port without a trailing slash, the form in which a browser sends
        // Origin.
        var own = Server.Address.GetLeftPart(UriPartial.Authority);
        // The second press also reports success, but the balance below shows that only 180
        // biscuits were taken.
        Assert.All([Press(own), Press(own)], answer => Assert.Contains("付款成功", answer.Body));
        Assert.Equal("succeeded", Status(App, checkout));
        Assert.Equal(220, Biscuits(App));
        Assert.Equal(404, App.Fetch(link + "0").Status);
    }

    /// <summary>
    /// The constants at the top are positions in this list. Add looks up each productId by position
    /// in the previous reply, so the order must not change between replies.
    /// </summary>
    static List<JsonNode> Gifts(TestClient app) => app.Get("warehouse/product/listAll").List("products");

    static IEnumerable<int> Cart(List<JsonNode> gifts) =>
        gifts.Index().Where(gift => gift.Item.Bool("isAddedToCart")).Select(gift => gift.Index);

    /// <summary>Returns the gifts as the last reply lists them.</summary>
    static List<JsonNode> Add(TestClient app, params int[] places) => places.Aggregate(Gifts(app), (gifts, place) =>
        app.Post("warehouse/product/addOneProductToCart", new { productId = gifts[place].Text("productId") }).List("products"));

    static Answer CheckOut(TestClient app, string provider = "alipay") =>
        app.TryPost("warehouse/product/checkoutCart", new { provider });

    /// <summary>
    /// Expects infoToInitPayment to be the token itself, as it is for CheckOut's default provider.
    /// A requestId marks repeats of one request; null sends none.
    /// </summary>
    static Answer Pay(TestClient app, JsonNode checkout, string? requestId = null) =>
        app.TryPost("warehouse/order/payOne", new { paymentToken = checkout.Text("infoToInitPayment") }, requestId);

    static string Status(TestClient app, JsonNode checkout) =>
        app.Get("warehouse/order/checkOrderStatus", new { orderId = checkout.Text("order.orderId") }).Text("order.orderStatus");

    static int Biscuits(TestClient app) => app.Profile().Int("userAssetsInfo.biscuit");
}
