/*
 * Checks the shop through the server's own requests: a test reads the catalogue, buys with
 * product/buyOne and then looks at the catalogue, profile, coins or lessons again. The helpers at
 * the end fetch the catalogue anew on each call, so a product held in a variable shows the state
 * before a purchase, while its id can still be sent. What is on sale depends on App.Instrument and
 * App.Region, which have to be set before the catalogue is read. Tests about cards and deadlines
 * move the server's clock and count in days from 3 March 2027, 10:00 in UTC+8.
 */
namespace Vesk.Server.Tests;

public class StoreTests : ServerTest
{
    [Fact]
    public void A_bought_package_opens_courses_but_reaches_no_level()
    {
        var primary = Package("course-primary");
        // Held from before the purchase, so that its id can be sent later, when one of its two
        // grades is owned.
        var both = Package("course-all");

        // Reading the order id also proves that the purchase went through, because Text throws if
        // the reply lacks it.
        var orderId = Buy(primary).Payload.Text("orderInfo.orderId");

        Assert.DoesNotContain("false", App.Map(StudyMap).List("courses").Texts("isEnabled"));
        // Owning the course opens the station but not its lessons: past the first, they still wait
        // for progress.
        Assert.Equal(["true", "false", "false"], App.Lessons(StudyMap, 1).Texts("isEnabled"));
        Assert.Equal("200", Coins(App));
        Assert.Equal(0, App.Profile().List("levels")[0].Int("weight"));
        Assert.Equal(orderId, Package("course-primary").Text("orderInfo.orderId"));
        // The package with both grades is refused too, since one of its grades is already owned.
        Assert.All([primary, both], product => Assert.Equal(ErrorCodes.AlreadyDone, Buy(product).Code));
        Assert.Equal(ErrorCodes.NotFound, App.TryPost("product/buyOne", new { productId = Ids.New() }).Code);
    }

    /// <summary>
    /// Each row gives the key of the package to buy, empty for none, and the degrees still on sale,
    /// with "; " between products and a space within one. Owning Primary leaves only Intermediate,
    /// because the package of both grades contains an owned one.
    /// </summary>
    [Theory]
    [InlineData("Guitar", "", "Primary; Intermediate; Primary Intermediate")]
    [InlineData("Guitar", "course-primary", "Intermediate")]
    [InlineData("Ukulele", "course-intermediate+tom-tuc200", "Primary")]
    [InlineData("Ukulele", "course-all", "")]
    [InlineData("Keyboard", "", "Primary")]
    [InlineData("Musicality", "", "Primary")]
    public void Only_grades_that_are_not_owned_are_on_offer(string instrument, string bought, string offered)
    {
        App.Instrument = instrument;
        Assert.True(bought == "" || Buy(Package(bought)).Code is null);

        var products = Catalogue().List("package.products");

        AssertPicture(bought == "" ? "imageBeforePurchase" : "imageAfterPurchase");
        // The indexer gives null for an absent member where At would throw. A bought product stays
        // in the list with its orderInfo, so it has to be filtered out here.
        var courses = products.Where(product => product.Text("productType") == "studyPlanOnly" && product["orderInfo"] is null);
        Assert.Equal(offered, string.Join("; ", courses.Select(course => string.Join(' ', course.List("degrees")))));
        string[] leading = offered == "" ? [] : ["studyPlanOnly", "studyPlanAndInstrument"];
        // Zip stops at the shorter sequence, so only the first two products are compared: a course
        // alone, then one with an instrument. With nothing on offer, leading is empty and the
        // order is not checked.
        Assert.All(leading.Zip(products), pair => Assert.Equal(pair.First, pair.Second.Text("productType")));
    }

    /// <summary>
    /// The rows differ in what is left: Guitar still has products with Intermediate, while Keyboard
    /// has no course left to sell alone.
    /// </summary>
    [Theory]
    [InlineData("Guitar", StudyMap, "TestStudyPlan01", "Intermediate; Primary Intermediate")]
    [InlineData("Keyboard", "KeyboardStudyMapPrimaryDegree", "KeyboardStudyMapPrimaryDegree", "")]
    public void A_course_that_passing_lessons_has_opened_is_no_longer_sold_alone(
        string instrument, string map, string name, string offered)
    {
        App.Instrument = instrument;
        // Asks the server on each call, so the same function serves before and after the lessons
        // are passed.
        bool IsKeyShown() => !App.Get("studyPlan/listOneByNameAndUserId", new { name }).Bool("isOwned");
        var stations = App.Map(map).List("courses").Count;
        // Together with the second call this pins the boundary: progress in the last course but
        // one leaves the key shown, and only the last course, index stations - 1, makes the server
        // report the map as owned.
        Server.Backstage.PassLessons(App.UserId, map, course: stations - 2, lesson: 1);
        Assert.True(IsKeyShown());

        Server.Backstage.PassLessons(App.UserId, map, course: stations - 1);

        var products = Catalogue().List("package.products");
        Assert.Equal(offered, string.Join("; ", products.Where(product => product.Text("productType") == "studyPlanOnly")
            .Select(course => string.Join(' ', course.List("degrees")))));
        // Primary is gone as a course alone but must remain in the bundles with an instrument.
        // Interpolating the JSON string yields its bare text, without quotes.
        Assert.All(["studyPlanAndInstrument", "musicalityAndInstrumentCourse"], type =>
            Assert.Contains(products, product => product.Text("productType") == type && $"{product.List("degrees")[0]}" == "Primary"));
        Assert.False(IsKeyShown());
        AssertPicture("imageAfterPurchase");
    }

    [Theory]
    [InlineData("musicality", "false")]
    [InlineData("course-primary+musicality", "true")]
    public void Musicality_is_sold_once_with_any_instrument(string key, string opensGuitarCourses)
    {
        int Unlocked() => App.Lessons("MusicianStudyMap", 0).Count(lesson => lesson.Bool("isUnlocked"));
        App.Instrument = "Musicality";
        // Read under Musicality but bought below under Guitar. The refusal at the end shows that
        // the purchase counts for the product as listed under either instrument.
        var own = Package("musicality");
        Assert.Equal(2, Unlocked());

        App.Instrument = "Guitar";
        Buy(Package(key));

        // The last guitar course opens only if the key bought included course-primary; musicality
        // alone must leave it shut.
        Assert.Equal(opensGuitarCourses, App.Map(StudyMap).List("courses")[^1].Text("isEnabled"));
        App.Instrument = "Musicality";
        Assert.Equal(6, Unlocked());
        Assert.Equal(ErrorCodes.AlreadyDone, Buy(own).Code);
    }

    [Fact]
    public void The_same_instrument_is_sold_once()
    {
        var instrument = Package("halmora-fg800");
        Assert.Null(Buy(instrument).Code);
        Assert.Equal(ErrorCodes.AlreadyDone, Buy(instrument).Code);
    }

    [Fact]
    public void A_discount_counts_once_it_is_redeemed_and_until_a_course_is_bought_with_it()
    {
        // Discounts are read from discountedPackage, a list separate from the normal packages, and
        // the catalogue is fetched for each key.
        int Saving(string key) => Package(key, "discountedPackage").Int("couponAmount");
        Assert.Equal(0, Saving("course-primary"));

        App.Get("coupon/validate", new { code = "STUDY30", directRedeem = true });
        // Buying an instrument alone must not use up the discount, which the next check still
        // finds on the course.
        Buy(Package("kama-d1c"));
        // The 30 applies to the course only; musicality and the instrument stay at 0.
        Assert.Equal([30, 0, 0], new[] { "course-primary", "musicality", "halmora-fg800" }.Select(Saving));
        Assert.Equal(
            [("cny", 168), ("twd", 756), ("hkd", 185)],
            Package("course-primary", "discountedPackage").List("prices")
                .Select(each => (each.Text("currency"), each.Int("price"))));

        Buy(Package("course-primary"));
        // Another course is looked at, because the discount is spent as a whole and not just for
        // the course bought.
        Assert.Equal(0, Saving("course-intermediate"));
    }

    [Fact]
    public void A_package_with_an_instrument_leaves_an_order_that_awaits_an_address()
    {
        var package = Package("course-all+halmora-fg800");
        // Addresses go by the order's _id, not by the orderId member that the first test reads.
        var orderId = Buy(package).Payload.Text("orderInfo._id");
        Assert.Equal("halmorafg800", package.Text("instrumentInfo.brand") + package.Text("instrumentInfo.model"));
        Assert.Equal("600", Coins(App));
        Assert.Equal(package.Text("avatarFrame"), App.Profile().Text("avatarFrame"));
        Assert.Empty(Catalogue().List("addresses"));

        // Sending a second address for the same order replaces the first, which is why a single
        // one, with the later city, is found below. An order of another user is Forbidden, an
        // unknown one NotFound.
        string? Send(TestClient app, string id, string city) => app.TryPost("address/createOne", new { orderId = id, city }).Code;
        Assert.Null(Send(App, orderId, "苏州"));
        Assert.Null(Send(App, orderId, "杭州"));
        Assert.Equal(ErrorCodes.Forbidden, Send(Install().SignIn(), orderId, "南京"));
        Assert.Equal(ErrorCodes.NotFound, Send(App, Ids.New(), "南京"));

        var address = Assert.Single(Catalogue().List("addresses"));
        Assert.Equal(orderId, address.Text("orderId"));
        Assert.Equal("杭州", address.Text("city"));
        Assert.Equal("", address.Text("memo"));
    }

    [Fact]
    public void A_coin_pack_pays_its_extra_the_first_time_and_once_for_a_repeated_request()
    {
        List<JsonNode> Packs() => Catalogue().List("pickCoin.products");
        var productId = Packs()[0].Text("productId");
        // The rewardAmount sent along must have no effect: the balance follows the server's own
        // figures. The request id is passed on, so that a request can be repeated.
        string BalanceAfter(string requestId) => App
            .TryPost("product/buyOne", new { productId, rewardAmount = 9999 }, requestId).Payload.Text("userAssetsInfo.pickCoin");

        // The first purchase pays 60 plus 30 extra, which makes 90. Its repetition under the same
        // request id pays nothing, and the second request adds only 60, which makes 150.
        Assert.Equal(["90", "90", "150"], new[] { "first", "first", "second" }.Select(BalanceAfter));
        // The extra is used up per pack, so buying the first leaves it available on the other
        // three.
        Assert.Equal(["false", "true", "true", "true"], Packs().Texts("isFirstTimeExtraAvailable"));
    }

    [Fact]
    public void A_monthly_card_adds_coins_to_each_sign_in_for_thirty_days_and_its_frame_for_good()
    {
        // Without a weekday the server signs the current day, here Wednesday, day 3.
        string Sign() => App.Post("attendance/createOne").Text("reward");
        IEnumerable<string> Week() => App.Get("attendance/listWeeklyHistoryByUserId")
            .At("weeklyHistory").AsObject().Select(day => day.Value!.Text("rewardAmount"));
        // Tuesday is signed before there is a card and brings 5 coins, so the card's 300 make 305
        // below.
        App.Post("attendance/createOne", new { weekday = 2 });
        Assert.Null(HeldCard());

        Buy(Cards()[0]);

        Assert.Equal("305", Coins(App));
        Assert.Equal("2", App.Profile().Text("avatarFrame"));
        // Thirty days counting the day of purchase, 3 March to 1 April, up to the last millisecond
        // of that day in UTC+8.
        Assert.Equal("2027-04-01T15:59:59.999Z", HeldCard()!.Text("endDate"));
        // Skip(1) leaves days 2 to 7. Tuesday keeps its plain 5, while Thursday shows 20, which is
        // 10 of its own and 10 from the card.
        Assert.Equal(["5", "3", "20", "20", "5", "40"], Week().Skip(1));
        Assert.Equal("3", Sign());
        // The balance rises by the card's 10 only, from 305 to 315: the 3 reported for Wednesday
        // is not paid in coins.
        Assert.Equal("315", Coins(App));

        // Leads to Thursday, 1 April, the card's last day, which still pays 20. Friday pays a
        // plain 10, so 315 becomes 345.
        Server.AdvanceClock(29 * Day);
        Restart();
        // Days 4 and 5 of the new week, one on each side of the card's end.
        Assert.Equal(["20", "10"], Week().Skip(3).Take(2));
        Assert.Equal("20", Sign());
        Server.AdvanceClock(Day);
        Assert.Equal("10", Sign());
        Assert.Equal("345", Coins(App));
        Assert.Equal("2", App.Profile().Text("avatarFrame"));
        Assert.Null(HeldCard());
    }

    [Fact]
    public void The_card_of_the_signed_day_adds_its_coins_whenever_that_is_signed()
    {
        // Measures the change in balance around an action, so that each expectation stands apart
        // from the coins earned before.
        int Gain(Action act)
        {
            var before = int.Parse(Coins(App));
            act();
            return int.Parse(Coins(App)) - before;
        }
        int Sign(int weekday) => Gain(() => App.Post("attendance/createOne", new { weekday }));
        Server.AdvanceClock(2 * Day);

        Assert.Equal(10, Sign(5));
        // Friday was signed before the purchase, so the card pays its 10 for that day afterwards,
        // on top of the 300.
        Assert.Equal(300 + 10, Gain(() => Buy(Cards()[0])));
        // Thursday lies before the card's first day, so signing it late brings only its own 10.
        Assert.Equal(10, Sign(4));
        // The diamond card adds 20 to a signed day in place of platinum's 10, so for Friday only
        // the difference is paid.
        Assert.Equal(1000 + 20 - 10, Gain(() => Buy(Cards()[1])));

        // Now it is Sunday, 4 April, and the card ended on Saturday. Signing Saturday late still
        // brings the card's 20, while Sunday brings just its own 30.
        Server.AdvanceClock(30 * Day);
        Assert.Equal([20, 30], new[] { 6, 7 }.Select(Sign));
    }

    [Fact]
    public void A_card_that_was_bought_while_the_clock_was_ahead_counts_at_once()
    {
        Server.AdvanceClock(2 * Day);
        Buy(Cards()[0]);

        Server.AdvanceClock(-2 * Day);

        // The same end as for a card bought on 3 March: once the clock is back, the thirty days
        // run from the present and not from the later moment of purchase.
        Assert.Equal("2027-04-01T15:59:59.999Z", HeldCard()!.Text("endDate"));
        Assert.Equal(ErrorCodes.AlreadyDone, Buy(Cards()[0]).Code);
        App.Post("attendance/createOne");
        // 300 for the card and 10 for the sign-in, as Wednesday itself pays no coins.
        Assert.Equal("310", Coins(App));
    }

    [Fact]
    public void A_held_card_gives_way_only_to_the_higher_one()
    {
        var platinum = Cards()[0];
        var diamond = Cards()[1];

        // The purchases happen one by one as the sequence is enumerated, so the order of the array
        // matters. Platinum can be raised to diamond, but neither can be bought again, nor diamond
        // lowered to platinum.
        Assert.Equal(
            [null, ErrorCodes.AlreadyDone, null, ErrorCodes.AlreadyDone, ErrorCodes.AlreadyDone],
            new[] { platinum, platinum, diamond, diamond, platinum }.Select(card => Buy(card).Code));
        Assert.Equal(diamond.Text("productId"), HeldCard()!.Text("productId"));

        Server.AdvanceClock(30 * Day);
        Assert.Null(Buy(platinum).Code);
        Assert.Equal(platinum.Text("productId"), HeldCard()!.Text("productId"));
        // Three purchases counted: 300 + 1000 + 300. The refused ones paid nothing.
        Assert.Equal("1600", Coins(App));
        Assert.Equal(platinum.Text("avatarFrame"), App.Profile().Text("avatarFrame"));
    }

    /// <summary>
    /// The numbers are frames: 2 for platinum, 4 for diamond, 6 for the package. The latest
    /// purchase decides while the card runs. After that a package's frame takes over if there is
    /// one; otherwise the card's frame stays, as in the last row.
    /// </summary>
    [Theory]
    [InlineData("course-all platinum", 2, 6)]
    [InlineData("platinum course-all", 6, 6)]
    [InlineData("course-all platinum diamond", 4, 6)]
    [InlineData("platinum diamond", 4, 4)]
    public void The_frame_of_a_card_that_has_run_out_gives_way_to_a_packages(string bought, int worn, int afterwards)
    {
        // Another learner reads the board, so the frame is also checked as others see it.
        var friend = Install().SignIn();
        App.Report(App.Lessons(StudyMap, 0)[1], 1);
        void AssertFrame(int frame)
        {
            // None of the others has one.
            var board = friend.Get("user/leaderboard", new { leaderboardType = "musiccell" }).List("lifetime.leaderboard");
            Assert.Equal($"{frame}", App.Profile().Text("avatarFrame"));
            Assert.Equal(frame, board.Sum(each => each.Int("avatarFrame")));
        }

        foreach (var key in bought.Split(' '))
            Assert.Null(Buy(key switch { "platinum" => Cards()[0], "diamond" => Cards()[1], _ => Package(key) }).Code);

        // Day 29 after the purchase is the card's last, and one more day ends it.
        Server.AdvanceClock(29 * Day);
        AssertFrame(worn);
        Server.AdvanceClock(Day);
        AssertFrame(afterwards);
    }

    [Fact]
    public void Of_two_purchases_at_the_same_moment_one_counts()
    {
        var package = Package("course-all");

        // ToList runs the four purchases once and keeps their codes. Without it, each Count below
        // would enumerate the query and buy again.
        var codes = new[] { 1, 2, 3, 4 }.AsParallel().WithDegreeOfParallelism(4).Select(_ => Buy(package).Code).ToList();

        Assert.Equal(1, codes.Count(code => code is null));
        Assert.Equal(3, codes.Count(code => code == ErrorCodes.AlreadyDone));
        // The coins of a single course-all, so the refused requests did not pay either.
        Assert.Equal("500", Coins(App));
    }

    [Fact]
    public void The_tuition_offer_is_for_owners_and_can_be_taken_back_for_a_week()
    {
        var fields = new { studyPlanDegree = "Intermediate" };
        (bool CanStart, bool IsStarted, bool CanRecall) State()
        {
            var info = App.Get("studyPlan/getStartInfo", fields);
            return (info.Bool("canDisplayStartBtn"), info.Bool("isStarted"), info.Bool("canRecall"));
        }
        string? Do(string step) => App.TryPost($"studyPlan/{step}", fields).Code;
        Assert.Equal((false, false, false), State());
        Assert.Equal(ErrorCodes.Forbidden, Do("startOne"));

        Buy(Package("course-intermediate"));
        Assert.Equal((true, false, false), State());
        Do("startOne");
        Server.AdvanceClock(6 * Day);
        // Starting again after six days must keep the first start: the value below is 3 March
        // 2027, 02:00 UTC, in milliseconds, which is 10:00 in UTC+8, where the clock began.
        var started = App.Post("studyPlan/startOne", fields);
        Assert.Equal(1_804_039_200_000, started.At("started").GetValue<long>());
        Assert.Equal("中级课程", started.Text("courseName"));
        Assert.Equal(180, started.Int("tuitionReturnPolicy.allowDays"));
        // Six days after the start it can still be recalled; the second round shows that after
        // seven it cannot.
        Assert.False(App.Post("studyPlan/recallOne", fields).Bool("isStarted"));

        Do("startOne");
        Server.AdvanceClock(7 * Day);
        Assert.Equal((true, true, false), State());
        Assert.Equal(ErrorCodes.AlreadyDone, Do("recallOne"));
        // The start is kept per degree, so Primary is untouched by Intermediate.
        Assert.False(App.Get("studyPlan/getStartInfo", new { studyPlanDegree = "Primary" }).Bool("isStarted"));

        Server.Backstage.PassLessons(App.UserId, "GuitarStudyMapIntermediateDegree", 9);
        // Progress takes away the start button but leaves the offer started.
        Assert.Equal((false, true, false), State());
    }

    /// <summary>
    /// The last offer is the one for Musicality, which has no degrees, so the joined text ends in
    /// "; ". For the instrument Musicality it is the only one, which gives an empty text.
    /// </summary>
    [Theory]
    [InlineData("Guitar", "Primary; Intermediate; Primary Intermediate; ", 2)]
    [InlineData("Keyboard", "Primary; ", 0)]
    [InlineData("Musicality", "", 0)]
    public void Promotions_are_those_of_the_instrument_and_the_week(string instrument, string degrees, int models)
    {
        App.Instrument = instrument;
        var catalogue = Catalogue();

        var promotion = Assert.Single(catalogue.List("normalPromotion.payload"));
        Assert.Equal(
            ["2027-03-01 00:00:00", "2027-03-03 10:00:00", "2027-03-07 23:59:59", $"{(4 * 24 + 14) * 3600 - 1}"],
            new[] { "startDate", "currentDate", "endDate", "countdownTimerInSeconds" }.Select(promotion.Text));
        Assert.NotEqual(promotion.Text("imageBeforePurchase"), promotion.Text("imageAfterPurchase"));
        var offers = catalogue.List("scholarshipPromotion.payload");
        Assert.Equal(degrees, string.Join("; ", offers.Select(offer => string.Join(' ', offer.List("degrees")))));
        Assert.Equal("Musicality", offers[^1].Text("instrumentName"));
        Assert.Equal(models, catalogue.List("instrumentPromotion.payload").Count);
    }

    [Fact]
    public void Taiwan_gets_its_own_names_and_prices()
    {
        App.Region = "TW";

        Assert.Equal("鑽石月卡", Cards()[1].Text("name"));
        Assert.Equal("396", Cards()[1].Text("price"));
    }

    JsonNode Catalogue() => App.Get("product/listAllProductsV2");

    // The first one promises a frame with the whole course, which is then no longer sold.
    void AssertPicture(string expected)
    {
        // Telling the two pictures apart works only because they differ, which the promotions test
        // asserts.
        var promotion = Catalogue().List("normalPromotion.payload")[0];
        Assert.Equal(promotion.Text(expected), promotion.Text("image"));
    }

    /// <summary>
    /// Single throws if the key is missing or listed twice, so a lookup also asserts that the
    /// product is listed for the current instrument. A bundle's key joins its items with "+", and
    /// the whole text has to match.
    /// </summary>
    JsonNode Package(string key, string list = "package") =>
        Catalogue().List($"{list}.products").Single(product => product.Text("skuProductItemsIdentifier") == key);

    /// <summary>
    /// Tests rely on the order: platinum is at index 0 and diamond at index 1.
    /// </summary>
    List<JsonNode> Cards() => Catalogue().List("monthlySubscription.products");

    /// <summary>
    /// Null when no card is held; At would throw on the missing member.
    /// </summary>
    JsonNode? HeldCard() => Catalogue().At("monthlySubscription")["currentMonthlyCard"];

    /// <summary>
    /// Uses TryPost, so a refusal comes back as a code instead of an exception. Each call gets a
    /// new request id and therefore counts as a purchase of its own, not as a repetition.
    /// </summary>
    Answer Buy(JsonNode product) =>
        App.TryPost("product/buyOne", new { productId = product.Text("productId") });
}
