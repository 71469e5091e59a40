namespace Vesk.App.Framework;

/// <summary>The play toggle of the practice screen changed.</summary>
public sealed class ToggleValueChangeMessage : Message
{
    public readonly bool isValue;

    public ToggleValueChangeMessage(bool isValue)
    {
        this.isValue = isValue;
        Publish();
    }
}

/// <summary>Another course grade was chosen.</summary>
public sealed class ChangeCourseMessage : Message
{
    public readonly CourseGrade courseGrade;

    public ChangeCourseMessage(CourseGrade courseGrade)
    {
        this.courseGrade = courseGrade;
        Publish();
    }
}

/// <summary>Another region was chosen.</summary>
public sealed class ChangeRegionMessage : Message
{
    public ChangeRegionMessage() => Publish();
}

/// <summary>The date has changed while the app is open, usually to the next day.</summary>
public sealed class NewDayMessage : Message
{
    public NewDayMessage() => Publish();
}

/// <summary>The server answers again, after something that a screen shows couldn't be had from it.</summary>
public sealed class ServerBackMessage : Message
{
    public ServerBackMessage() => Publish();
}

/// <summary>The app is about to be left, or stays after all.</summary>
public sealed class ExitAppMessage : Message
{
    public readonly bool isExitApp;

    public ExitAppMessage(bool isExitApp)
    {
        this.isExitApp = isExitApp;
        Publish();
    }
}

/// <summary>The balance of biscuits changed.</summary>
public sealed class RefreshBiscuitsCoinMessage : Message
{
    public readonly int currentBiscuitsCoinCount;

    public RefreshBiscuitsCoinMessage(int currentBiscuitsCoinCount)
    {
        this.currentBiscuitsCoinCount = currentBiscuitsCoinCount;
        Publish();
    }
}

/// <summary>The balance of pick coins changed.</summary>
public sealed class RefreshPickCoinMessage : Message
{
    public readonly int currentPickCoinCount;

    public RefreshPickCoinMessage(int currentPickCoinCount)
    {
        this.currentPickCoinCount = currentPickCoinCount;
        Publish();
    }
}

/// <summary>
/// Something of the store has become the learner's, perhaps long after it was paid. Whatever shows what they own asks anew.
/// </summary>
public sealed class PurchaseMessage : Message
{
    public PurchaseMessage() => Publish();
}

/// <summary>A message for trying the bus.</summary>
public sealed class TestMsg : Message
{
    public readonly string argument;

    public TestMsg(string argument = "")
    {
        this.argument = argument;
        Publish();
    }
}
