/*
 * Brings each shopping journey to the same start, a signed-in learner, and lets it speak to the
 * server directly. The constructor runs before every test, as xUnit creates an instance for each.
 */
using Vesk.App.Account;
using Vesk.App.Api;

namespace Vesk.Journeys;

/// <summary>A learner on an instrument's first screen, who goes shopping.</summary>
public abstract class StoreJourney : Journey
{
    protected StoreJourney(string instrument = "guitar") => Do($"sign-in {instrument}", "include learner", "run 2");

    protected static VeskUser Me => VeskApplication.instance.userManager.me!;

    protected Json_ListAllProducts Catalogue() => Ask("GET", "product/listAllProductsV2").To<Json_ListAllProducts>();

    protected JsonTree Ask(string method, string path, params (string Name, string Value)[] fields)
    {
        JsonTree? payload = null;
        App.Act(() =>
        {
            // Sent in the name of whoever is signed in now. Paths such as
            // "warehouse/order/checkOrderStatus" go to the WarehouseServer, others such as
            // "user/profile" to the GameServer.
            var request = new HttpRequest().setMethod(method).set("userId", Me.id)
                .setOnResponse(reply => payload = reply["payload"])
                .setUrl(path.StartsWith("warehouse") ? "WarehouseServer" : "GameServer", path);
            foreach (var (name, value) in fields)
                request.set(name, value);
            request.send();
        });
        // The reply comes through the callback later, so the app is kept going until it has.
        App.WaitUntil(() => payload != null, path);
        return payload!;
    }
}
