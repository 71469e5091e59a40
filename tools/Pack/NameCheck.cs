/*
 * Checks that mini games, practice courses and the last shop card are named just as in the app's
 * own texts. Run picks the pairs and Compare reports a mismatch through Problems.Try, one for each
 * pair, so that the checks after it still run.
 */
using Vesk.Server;

namespace Vesk.Pack;

/// <summary>Compares the names in the worlds with the texts by which the app recognises them, in every language.</summary>
sealed class NameCheck(Workshop shop)
{
    const string UpperCardText = "300542";

    static readonly string[] IndicatorStopTexts = ["400801", "400802", "400803"];

    static readonly Dictionary<string, string> MiniGameTexts = new()
    {
        ["type1"] = "301321",
        ["type2"] = "301322",
        ["type3"] = "301323",
        ["type4"] = "301324",
    };

    public void Run(Worlds worlds)
    {
        var lessons = worlds.Grades.SelectMany(grade => grade.StudyMap.Lessons);
        foreach (var game in lessons.OfType<GameLesson>())
        {
            // Variants that are not in the table have no text to match and are passed over.
            if (MiniGameTexts.TryGetValue(game.Variant, out var text))
                Compare(game.Name, game.Place, text);
        }

        foreach (var course in worlds.Grades.SelectMany(grade => grade.PracticeMap?.Courses ?? []))
        {
            foreach (var text in IndicatorStopTexts)
                Compare(course.Name, course.Place, text, mayDifferInAll: true);
        }

        if (worlds.Rewards.Shop.Cards is [.., var upper])
            Compare(upper.Product.Name, upper.Product.Place, UpperCardText);
    }

    /// <summary>
    /// With mayDifferInAll, a name that matches in no region is taken for an unrelated one and
    /// passes; one that matches in some regions but not in others is still a mistake.
    /// </summary>
    void Compare(Phrase name, Place place, string id, bool mayDifferInAll = false) => shop.Problems.Try(() =>
    {
        var isSame = shop.Texts.Wordings(id, place).ToLookup(wording => wording.Text == name.In(wording.Region));
        if (isSame[false].ToArray() is [var (region, text), ..] && (isSame.Contains(true) || !mayDifferInAll))
            throw new ContentException(place, $"the app knows this by the text {id}, which is \"{text}\" in {region}");
    });
}
