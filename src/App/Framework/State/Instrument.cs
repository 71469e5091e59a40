namespace Vesk.App.Framework;

/// <summary>What a learner studies. The numbers are stored and sent.</summary>
[Scriptable]
public enum Instrument
{
    Null = 0,
    Guitar = 10,
    Ukulele = 20,
    Musicality = 30,
    Keyboard = 40,
}
