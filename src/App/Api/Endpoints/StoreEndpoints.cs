namespace Vesk.App.Api;

/// <summary>Checks an exchange code and, with directRedeem, redeems it.</summary>
public sealed class Http_CouponValidate : HttpOperate<Json_Coupon>
{
    public string userId = "";
    public string code = "";
    public string directRedeem = "";

    public override string URL => "coupon/validate";
}

/// <summary>The store catalogue (gift bags, coin packs, promotions, monthly card).</summary>
public sealed class Http_ListAllProducts : HttpOperate<Json_ListAllProducts>
{
    public string userId = "";
    public bool _needToWaitReturnData = true;

    public override string URL => "product/listAllProductsV2";
    public override bool needToWaitReturnData => _needToWaitReturnData;
}

/// <summary>The user's gift exchange records.</summary>
public sealed class Http_ExchangeGiftRecord : WarehouseOperate<Json_ExchangeGiftRecrd>
{
    public string userId = "";
    public string appName = "guitar";
    public string succeededOnly = "";

    public override string URL => "warehouse/order/listAllPeripheraMerchandiseOrders";
}

/// <summary>Adds a gift to the exchange cart.</summary>
public sealed class Http_ExchangeGiftAddOneRecord : WarehouseOperate<Json_ExchangeGiftProduct>
{
    public string userId = "";
    public string appName = "guitar";
    public string productId = "";

    public override string URL => "warehouse/product/addOneProductToCart";
    public override bool isPost => true;
}

/// <summary>The exchangeable gifts and the stored address.</summary>
public sealed class Http_ExchangeGiftProduct : WarehouseOperate<Json_ExchangeGiftProduct>
{
    public string userId = "";
    public string appName = "guitar";

    public override string URL => "/warehouse/product/listAll";
}

/// <summary>Empties the exchange cart.</summary>
public sealed class Http_ExchangeGiftRemoveAllRecord : WarehouseOperate<Json_ExchangeGiftProduct>
{
    public string userId = "";

    public override string URL => "warehouse/product/removeAllProductsFromCart";
    public override bool isPost => true;
}

/// <summary>Removes a gift from the exchange cart.</summary>
public sealed class Http_ExchangeGiftRemoveOneRecord : WarehouseOperate<Json_ExchangeGiftProduct>
{
    public string userId = "";
    public string productId = "";
    public string appName = "guitar";

    public override string URL => "warehouse/product/removeOneProductFromCart";
    public override bool isPost => true;
}

/// <summary>Redeems an exchange code without checking it first.</summary>
public sealed class Http_RedeemOneCoupon : HttpOperate<Json_RedeemOneCoupon>
{
    public string userId = "";
    public string code = "";

    public override string URL => "coupon/redeem";
    public override bool isPost => true;
}
