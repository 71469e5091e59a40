/*
 * Looks up the text for each key of its table through StrRes and returns them as one JSON string,
 * built anew on every call; the script finds the text 302102, for example, under latency_tip2.
 */
namespace Vesk.App.Device;

/// <summary>The texts of the latency test, for its script.</summary>
[Scriptable]
public static class DetectStr
{
    /// <summary>
    /// The keys start_test and tip_start_test share the id 302108, so a change to that text shows
    /// under both.
    /// </summary>
    static readonly (string Key, string TextId)[] Texts =
    [
        ("app_name", "302101"), ("latency_tip2", "302102"), ("fail_tip", "302103"), ("latency_tip_down", "302104"),
        ("latency_tip_up", "302105"), ("tip_disconnect_earphone", "302106"), ("tip_check", "302107"), ("start_test", "302108"),
        ("adjust_down", "302109"), ("adjust_up", "302110"), ("tip_test_success", "302111"), ("tip_text_failed", "302112"),
        ("tip_later", "302113"), ("tip_again", "302114"), ("tip_pass", "302115"), ("tip_click_go_on", "302116"),
        ("tip_start_test", "302108"), ("tip_on_test", "302117"),
    ];

    /// <summary>A JSON object with all of them.</summary>
    public static string GetDelectStr()
    {
        var json = new JsonTree();
        foreach (var (key, id) in Texts)
            json[key] = StrRes.GetText(id);
        return json.ToString();
    }
}
