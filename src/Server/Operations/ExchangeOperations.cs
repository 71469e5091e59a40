/*
 * Runs the exchange of biscuits for gifts, from the cart through the order to its payment. The
 * cart operations change the cart and answer with the whole list again. OrderCart checks stock and
 * balance, takes up or places an order and begins a payment, whose token later leads
 * DescribePayment and Pay back to that order. Pay then settles the order or leaves it closed.
 * Orders named by a request pass through Own, which ties them to the learner.
 */
namespace Vesk.Server;

/// <summary>The warehouse, where biscuits are exchanged for gifts.</summary>
static class ExchangeOperations
{
    const string Alipay = "alipay";

    static readonly string[] Providers = [Alipay, "wechat", "wechatNative"];

    /// <summary>
    /// The Select at the end sets the server on each operation, so one added to the array gets it
    /// too.
    /// </summary>
    public static IEnumerable<Operation> All => new[]
    {
        Operation.Get("warehouse/product/listAll", List),
        ChangeCart("addOneProductToCart", (call, exchange) => exchange.AddToCart(NamedGift(call))),
        ChangeCart("removeOneProductFromCart", (call, exchange) => exchange.RemoveFromCart(NamedGift(call))),
        ChangeCart("removeAllProductsFromCart", (_, exchange) => exchange.Cart.ForEach(exchange.RemoveFromCart)),
        Operation.Post("warehouse/product/checkoutCart", OrderCart),
        Operation.Get("warehouse/order/checkOrderStatus", call =>
            Describe(Own(call, GiftOrder.ByNumber(call.Sql, call.Request.Required("orderId"))))),
        Operation.Get("warehouse/order/listAllPeripheraMerchandiseOrders", ListExchanged),
        Operation.Post("warehouse/order/payOne", Pay),
        Operation.Get("standIn/describeOrder", DescribePayment),
    }.Select(operation => operation with { Server = Operation.Warehouse });

    static Exchange ExchangeOf(Call call) => new(call.Learner, call.Worlds.Rewards.Shop);

    /// <summary>
    /// Removing a gift uses this as well, so an id that the shop doesn't know is refused there too.
    /// </summary>
    static Gift NamedGift(Call call) =>
        ExchangeOf(call).Find(call.Request.Required("productId")) ?? throw Refusal.NotFound("gift");

    /// <summary>
    /// Wraps a change so that it answers like the list. List makes an Exchange of its own after the
    /// change and does not reuse the one that was changed.
    /// </summary>
    static Operation ChangeCart(string name, Action<Call, Exchange> change) =>
        Operation.Post($"warehouse/product/{name}", call =>
        {
            change(call, ExchangeOf(call));
            return List(call);
        });

    static object List(Call call)
    {
        var exchange = ExchangeOf(call);
        var cart = exchange.Cart;
        return new
        {
            products = exchange.Gifts.Select(gift => new
            {
                productId = gift.Id,
                price = gift.Biscuits,
                title = call.Say(gift.Title),
                description = call.Say(gift.Description),
                size = call.Say(gift.Size),
                image = call.Link(ServedPictures.AddressOf(gift.Picture)),
                isAddedToCart = cart.Contains(gift),
                inventory = exchange.Left(gift),
            }),
            address = Addresses.LatestOf(call.Learner),
        };
    }

    /// <summary>The latest first. A gift that is no longer in the shop keeps its name and price.</summary>
    static object ListExchanged(Call call)
    {
        var exchange = ExchangeOf(call);
        return new
        {
            productsForGuitarCompatibility = GiftOrder.Received(call.Learner).Select(each =>
            {
                // Null once the shop has dropped the gift; the title then comes from the order,
                // and size and image are empty. The price is the order's in both cases, so a later
                // change in the shop doesn't alter it.
                var gift = exchange.Find(each.Gift);
                return new
                {
                    productId = each.Gift,
                    count = each.Count,
                    product = new
                    {
                        productId = each.Gift,
                        price = each.Biscuits,
                        title = gift is null ? each.Title : call.Say(gift.Title),
                        size = gift is null ? "" : call.Say(gift.Size),
                        image = gift is null ? "" : call.Link(ServedPictures.AddressOf(gift.Picture)),
                    },
                };
            }),
        };
    }

    static object OrderCart(Call call)
    {
        var provider = call.Request.OneOf("provider", Providers);
        var exchange = ExchangeOf(call);
        var cart = exchange.Cart;
        // The empty cart needs its own test, since it has no gift out of stock and costs 0 and
        // would pass the other two. Gifts of 30 and 50 with a balance of 70 are refused. Nothing
        // has been written at this point.
        if (cart.Count == 0 || cart.Any(gift => exchange.Left(gift) == 0)
            || cart.Sum(gift => gift.Biscuits) > call.Learner.Wallet.Balance(Reward.Biscuit))
        {
            throw new Refusal(ErrorCodes.NotEnough, "The cart is empty, a gift is out of stock, or the biscuits are too few.");
        }

        // Checking out the same cart again takes up the order that is still unpaid instead of
        // placing a second one, and isFromRestore tells the app so.
        var unpaid = GiftOrder.Unpaid(call.Learner, cart);
        var order = unpaid ?? GiftOrder.Place(call, cart);
        // Begun at each checkout, for an order taken up again too, since the provider may differ
        // this time. Alipay gets the bare token, the other two a record around it.
        var token = order.BeginPayment(call, provider);
        return new
        {
            order = new { _id = order.Id, orderId = order.Number, isFromRestore = unpaid is not null },
            subtotal = order.Freight,
            infoToInitPayment = provider == Alipay ? token : DescribeWechatPayment(call, order, token),
        };
    }

    /// <summary>The test payment window reads only the token; the rest gives the record the form that the app expects.</summary>
    static object DescribeWechatPayment(Call call, GiftOrder order, string token) => new
    {
        appid = "test",
        partnerid = "test",
        prepayid = token,
        package = "test",
        noncestr = order.Number,
        timestamp = $"{call.Now.ToUnixTimeSeconds()}",
        sign = "test",
        subtotal = order.Freight,
        codeURL = call.Link($"/{PaymentPage.Folder}/{token}"),
    };

    /// <summary>What the payment app would show of the order.</summary>
    static object DescribePayment(Call call)
    {
        var order = Own(call, GiftOrder.ByToken(call.Sql, call.Request.Required("paymentToken")));
        var items = order.Items(call.Sql);
        return new
        {
            orderId = order.Number,
            gifts = items.Select(item => item.Title),
            biscuits = items.Sum(item => item.Biscuits),
            freight = order.Freight,
        };
    }

    /// <summary>Succeeds only when this request pays: the app takes any success for a finished payment.</summary>
    static object Pay(Call call)
    {
        var order = Own(call, GiftOrder.ByToken(call.Sql, call.Request.Required("paymentToken")));
        // Only an order in the state Created can be paid. The refusal carries the order's status,
        // so the app can see how it ended.
        if (order.Status != GiftOrder.Created)
            throw new Refusal(ErrorCodes.AlreadyDone, "The order has been paid or closed.") { Payload = Describe(order) };

        // Pay returns the order with its new status, which need not be success, so the variable is
        // replaced before it is read.
        order = order.Pay(call.Sql, call.Worlds.Rewards.Shop, call.Now);
        // Closing the order is itself a change, and KeepsChanges asks for it to stay although the
        // request ends in a refusal.
        return order.Status == GiftOrder.Succeeded
            ? Describe(order)
            : throw new Refusal(ErrorCodes.NotEnough, "Biscuits or stock no longer suffice, so the order has been closed.")
            {
                Payload = Describe(order),
                KeepsChanges = true,
            };
    }

    /// <summary>
    /// An unknown order arrives as null and hands RequireOwn a null learner. Returning it as not
    /// null relies on RequireOwn refusing that case as well as an order of somebody else.
    /// </summary>
    static GiftOrder Own(Call call, GiftOrder? order)
    {
        call.RequireOwn(order?.Learner, "order");
        return order;
    }

    /// <summary>
    /// Serves successes and the payloads of refusals alike, so the status has the same form in
    /// both.
    /// </summary>
    static object Describe(GiftOrder order) => new { order = new { orderStatus = order.Status } };
}
