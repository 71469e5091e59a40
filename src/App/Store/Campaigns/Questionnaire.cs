namespace Vesk.App.Store;

/// <summary>The survey's one question. It thanks for the answer and closes itself.</summary>
public sealed class Questionnaire : Component, IDrawScope
{
    const float ThanksTime = 1.5f;

    void Answer(int choice)
    {
        TallyoSender.Send_Questionnaire("20180501Survey", new() { ["answer"] = $"{choice}" });
        Node["Answers"].Active = false;
        Node["Thanks"].Active = true;
        After(ThanksTime, Close);
    }

    void Close() => Node.Destroy();
}
