using System.Collections;
using System.Runtime.InteropServices;

namespace Vesk.App.Worlds;

/// <summary>
/// A strip of any length on the few cards that its section has room for. Every record has a place; a card that has left the view
/// on one side takes the next place on the other.
/// </summary>
public abstract class PooledStrip<TCard, TRecord> : SongBookManagerFather, IPooledStrip where TCard : Component
{
    /// <summary>The heights of the lines. The records fill one column after the other, or the first line if that holds all.</summary>
    public float[] lineHeights = [0];

    readonly List<TCard> cards = [];
    readonly List<int> placeOfCard = [];
    IReadOnlyList<TRecord> records = [];
    int rounds = 1;

    public int RecordCount => records.Count;

    protected IReadOnlyList<TCard> Cards => cards;

    /// <summary>Between two cards in the window as it is.</summary>
    protected virtual float Gap => spacing;

    /// <summary>How many lines these records need.</summary>
    protected int Lines => records.Count > 0 && records.Count <= MathF.Round(Node.Width / Pitch) ? 1 : lineHeights.Length;

    int PlaceCount => records.Count * rounds;

    float Pitch => selfItem.Width + Gap;

    float LengthOfStrip => startPositionX + Pitch * Columns(PlaceCount);

    /// <summary>How far the strip's beginning lies to the left of the section's, wherever the strip hangs.</summary>
    float Scrolled => Node.Rect.Left - Node.ToLocal(selfContent.ToWorld(selfContent.Rect.Min)).X;

    public void Show(IReadOnlyList<TRecord> shown)
    {
        Clean();
        records = shown;
        rounds = 1;
        SetLayout();
        RestartRoutine(LoadAllTexture());
    }

    /// <summary>Makes the cards that are still missing to fill the section.</summary>
    public override void InitItems()
    {
        var columnsInView = (int)MathF.Ceiling(Node.Width / Pitch) + 1;
        var missing = Math.Min(PlaceCount, columnsInView * Lines) - cards.Count;
        if (missing <= 0)
            return;
        CloneItem(missing, selfItem);
        cards.AddRange(cloneList.Select(clone => clone.Require<TCard>()));
        placeOfCard.Clear();
        placeOfCard.AddRange(Enumerable.Repeat(-1, cards.Count));
    }

    public override void SetLayout()
    {
        CollectionsMarshal.AsSpan(placeOfCard).Fill(-1);
        selfContent.Width = LengthOfStrip;
        CheckLimitSetItemRect();
    }

    public void CheckLimitSetItemRect()
    {
        InitItems();
        var column = (int)((Scrolled - startPositionX) / Pitch);
        var first = Math.Clamp(column * Lines, 0, Math.Max(0, PlaceCount - cards.Count));
        for (var place = first; place < first + cards.Count; place++)
            Put(place % cards.Count, place);
    }

    public void ExtensionContentSize() => Repeat(rounds + 1);

    public void ResetContentSize() => Repeat(1);

    public void Clean()
    {
        foreach (var card in cards)
            card.Node.Destroy();
        cards.Clear();
        placeOfCard.Clear();
        records = [];
    }

    protected abstract void Fill(TCard card, TRecord record);

    protected abstract IEnumerable<string> PicturesOf(TRecord record);

    void Put(int card, int place)
    {
        if (placeOfCard[card] == place)
            return;
        placeOfCard[card] = place;
        Fill(cards[card], records[place % records.Count]);
        var (column, line) = Math.DivRem(place, Lines);
        cards[card].Node.AnchoredPosition = new(startPositionX + Pitch * column, lineHeights[line]);
    }

    void Repeat(int times)
    {
        if (rounds == times)
            return;
        rounds = times;
        SetLayout();
    }

    int Columns(int places) => (places + Lines - 1) / Lines;

    // One after the other, so that the pictures of the first cards aren't held up by those far to the right.
    IEnumerator LoadAllTexture()
    {
        foreach (var address in records.SelectMany(PicturesOf).Distinct())
        {
            var isLoaded = false;
            WebPictures.Load(address, _ => isLoaded = true);
            while (!isLoaded)
                yield return null;
        }
    }
}
