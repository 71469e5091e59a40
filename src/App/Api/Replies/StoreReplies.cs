namespace Vesk.App.Api;

// What the server says about the store catalogue, codes and the gift exchange. Field names are the JSON keys.

public sealed class Json_ListAllProducts
{
    public bool showInstrumentPackage = true;
    public bool showMusicalityCampaign;
    public Json_normalPromotion normalPromotion = new();
    public Json_scholarshipPromotion scholarshipPromotion = new();
    public Json_instrumentPromotion instrumentPromotion = new();
    public Json_monthlySubscription monthlySubscription = new();
    public Json_package package = new();
    public Json_DiscountedPackage discountedPackage = new();
    public Json_pickCoin pickCoin = new();
    public List<Json_AddressInfo> addresses = [];
}

public sealed class Json_package
{
    public List<Json_giftBagProduct> products = [];
}

public sealed class Json_giftBagProduct
{
    public string productId = "";
    public string name = "";
    public string productType = "";
    public string skuProductItemsIdentifier = "";

    /// <summary>Only what the learner has bought has one.</summary>
    public Json_orderInfo? orderInfo;
    public List<Json_Prices> prices = [];
    public string rewardAmount = "";
    public float couponAmount;
    public string avatarFrameName = "";
    public string avatarFrame = "0";
    public Json_instrumentInfo instrumentInfo = new();
    public Json_studyPlanInfo studyPlanInfo = new();
    public Json_musicalityPrimaryStudyPlanInfo musicalityPrimaryStudyPlanInfo = new();
    public List<string> degrees = [];
    public string isFromQinzi = "";
    public string isFromDouYin = "";
    public Json_videoInfo videoInfo = new();
    public Json_discountDisguiseDetail discountDisguiseDetail = new();
    public int totalRewardAmountForDisplay;

    /// <summary>How much its courses hold.</summary>
    public int stations;
    public int lessons;

    public string Price => RegionalPrice.Text(prices, entry => entry.price);
    public string OriginPrice => RegionalPrice.Text(prices, entry => entry.originPrice);
    public ProductCoinType ProductCoinType => RegionalPrice.Currency;
    public GiftCourseType giftCourseType => productType == "instrumentOnly" ? GiftCourseType.none : GiftCourses.Of(degrees);
}

public sealed class Json_orderInfo
{
    public string _id = "";
    public string orderId = "";
    public string created = "";
}

public sealed class Json_Prices
{
    public string currency = "";
    public float price;
    public float originPrice;
}

public sealed class Json_instrumentInfo
{
    public string name = "";
    public string price = "";
    public string pickCoinWorth = "";
    public string dailyMinutes = "";
    public string studyPlanDurationInDays = "";
    public string studyPlanTargetPractice = "";
    public string studyPlanDescription = "";
    public Json_instrumentDetail instrumentDetail = new();
    public string cardOne = "";
    public string cardTwo = "";
    public string originPrice = "";
    public string cardFour = "";
    public string brand = "";
    public string model = "";
}

public sealed class Json_instrumentDetail
{
    public string brand = "";
    public string model = "";
    public string description = "";
    public string guitarPromotion = "";
}

public sealed class Json_studyPlanInfo
{
    public string price = "";
    public string originPrice = "";
}

public sealed class Json_musicalityPrimaryStudyPlanInfo
{
    public string price = "";
    public string originPrice = "";
}

public sealed class Json_videoInfo
{
    public string videoUrl = "";
    public string videoLength = "";
}

public sealed class Json_discountDisguiseDetail
{
    public int rewardAmount;
    public int firstTimeExtraAmount;
}

public sealed class Json_DiscountedPackage
{
    public List<Json_giftBagProduct> products = [];
}

public sealed class Json_pickCoin
{
    public List<Json_pickCoinProduct> products = [];
}

public sealed class Json_pickCoinProduct
{
    public string productId = "";
    public string name = "";
    public string productType = "";
    public List<Json_Prices> prices = [];
    public string rewardAmount = "";
    public string rewardExtraAmount = "";
    public string firstTimeExtraAmount = "";
    public string isFirstTimeExtraAvailable = "";

    public string price => RegionalPrice.Text(prices, entry => entry.price);
    public string originPrice => RegionalPrice.Text(prices, entry => entry.originPrice);
    public ProductCoinType productCoinType => RegionalPrice.Currency;
}

public sealed class Json_monthlySubscription
{
    public List<Json_product> products = [];

    /// <summary>Null while the learner holds no card.</summary>
    public Json_currentMonthlyCard? currentMonthlyCard;
}

public sealed class Json_currentMonthlyCard
{
    public string productId = "";
    public string endDate = "";
}

public sealed class Json_product
{
    public string productId = "";
    public string name = "";
    public string price = "";
    public string rewardAmount = "";
    public string rewardExtraAmount = "";
    public string attendanceExtraReward = "";
    public string avatarFrameName = "";
    public string avatarFrame = "0";
    public string description = "";
    public string extraRewardText = "";
}

public sealed class Json_normalPromotion
{
    public List<Json_normalPromotionPayload> payload = [];

    /// <summary>The promotion of this sales channel, else the first one.</summary>
    public Json_normalPromotionPayload? GetPromotionPayloadByChannel() =>
        payload.Find(promotion => promotion.channel == AppConst.channelType) ?? payload.FirstOrDefault();
}

public sealed class Json_normalPromotionPayload
{
    public string channel = "";
    public string tabTitle = "";
    public string image = "";
    public string imageBeforePurchase = "";
    public string imageAfterPurchase = "";
    public string displayCountdownTimer = "";
    public string countdownTimerInSeconds = "";
    public string eligible = "";
    public string startDate = "";
    public string currentDate = "";
    public string endDate = "";
}

public sealed class Json_scholarshipPromotion
{
    public List<Json_scholarshipPromotionPayload> payload = [];

    public Json_scholarshipPromotionPayload? TermsOf(GiftCourseType grade) => payload.FindLast(terms =>
        terms.instrumentName == $"{GlobalData.CurrentInstrument}" && (GlobalData.IsMusicality || terms.giftCourseType == grade));
}

public sealed class Json_scholarshipPromotionPayload
{
    public string instrumentName = "";
    public int finishWithinDays;
    public int totalPracticeHours;
    public int shareDays;
    public List<string> degrees = [];
    public Json_qinzi qinzi = new();

    public GiftCourseType giftCourseType => GiftCourses.Of(degrees);
}

public sealed class Json_qinzi
{
    public int finishWithinDays;
}

public sealed class Json_instrumentPromotion
{
    public List<Json_instrumentPromotionPayload> payload = [];
}

public sealed class Json_instrumentPromotionPayload
{
    public string instrumentName = "";
    public string finishWithinDays = "";
    public string totalVideos = "";
    public string videoLengthInSeconds = "";
    public string likes = "";
    public Json_instrumentPromotionPayload_instrumentInfo instrumentInfo = new();
}

public sealed class Json_instrumentPromotionPayload_instrumentInfo
{
    public string brand = "";
    public string model = "";
}

public sealed class Json_AddressInfo
{
    public string name = "";
    public string wechatId = "";
    public string address = "";
    public string phone = "";
    public string orderId = "";
    public string memo = "";
    public string province = "";
    public string city = "";
    public string area = "";
    public string detailAddress = "";
}

public sealed class Json_Coupon
{
    public Json_Coupon_ coupon = new();
}

public sealed class Json_Coupon_
{
    public string code = "";
    public string memo = "";
    public bool isOneTimePerUser;
    public bool isOneTime;
    public int rewardAmount;
    public string rewardType = "";
    public string couponType = "";
    public bool allowToRedeem;
    public string description = "";
}

public sealed class Json_ExchangeGiftProduct
{
    public List<Json_ExchangeGift> products = [];
    public Json_AddressInfo address = new();
}

public sealed class Json_ExchangeGift
{
    public string productId = "";
    public int price;
    public string title = "";
    public string description = "";
    public string size = "";
    public string image = "";
    public bool isAddedToCart;
    public int inventory;
}

public sealed class Json_ExchangeGiftRecrd
{
    public List<Json_GiftRecord> productsForGuitarCompatibility = [];
}

public sealed class Json_GiftRecord
{
    public string productId = "";
    public int count;
    public Json_ExchangeGiftRecordProdut product = new();
}

public sealed class Json_ExchangeGiftRecordProdut
{
    public string productId = "";
    public int price;
    public string image = "";
    public string size = "";
    public string title = "";
}

public sealed class Json_musicality
{
    public bool primary;
}

public sealed class Json_RedeemOneCoupon
{
    public string errMsg = "";
    public Json_UserAssetsInfo oldUserAssetsInfo = new();
    public Json_UserAssetsInfo userAssetsInfo = new();
}

public sealed class Json_ExchangeGiftRecordProducts
{
    public string _id = "";
    public string userId = "";
    public int amount;
    public string targetId = "";
    public Json_ExchangeGift product = new();
}

public sealed class Json_ExchangeGiftAddOneRecrd;

public sealed class Json_ExchangeGiftRemoveAllRecrd;

public sealed class Json_ExchangeGiftRemoveOneRecrd;
