/*
 * Reads short texts into attacks and compares them, written as JSON, with start and length in
 * quarters, or expects a ContentException.
 */
namespace Vesk.Songs.Tests;

/// <summary>The sound texts of the musicality course, as scripts get to see them.</summary>
public sealed class PhraseTests
{
    static readonly SongSources Sources = new(Workspace.Locate());

    /// <summary>
    /// In the first text the dotted quarter lasts 1.5, the eighth fills beat 2, and the rest moves
    /// the sixteenth to 3. The semicolon takes no time.
    /// </summary>
    [Theory]
    [InlineData("q. e rq ; s", "[[0,1.5],[1.5,0.5],[3,0.25]]")]
    [InlineData("Eb4q [Cm]h", """[[0,1,"Eb4"],[1,2,"[Cm]",["C4","Eb4","G4"]]]""")]
    [InlineData("tune hot-buns+5 2.3-3.2", """[[0,2,"D4","面","麵"],[2,2,"C4","包","包"]]""")]
    public void A_text_becomes_notes_in_quarters(string text, string notes) =>
        Assert.Equal(notes, Json.Text(PhraseReader.Read(text, Sources).Attacks.Select(attack => attack.Describe())));

    [Theory]
    [InlineData("q x")]
    [InlineData("[H]q")]
    [InlineData("rq")]
    [InlineData("tune hot-buns 2-99")]
    public void A_faulty_text_is_refused(string text) => Assert.Throws<ContentException>(() => PhraseReader.Read(text, Sources));
}
