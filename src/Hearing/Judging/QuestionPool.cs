namespace Vesk.Hearing;

/// <summary>Uses questions again once the judge has handed them back. Belongs to the controlling thread.</summary>
sealed class QuestionPool
{
    // More than are open at a time in the fastest song.
    const int Ready = 12;

    readonly Stack<Question> struck = new(Ready);
    readonly Stack<Question> sung = new(Ready);

    public QuestionPool()
    {
        for (var i = 0; i < Ready; i++)
        {
            struck.Push(new StruckQuestion());
            sung.Push(new SungQuestion());
        }
    }

    public Question Take(NoteRequest request, int pass, bool isSongHeld)
    {
        if (!(request.Sung ? sung : struck).TryPop(out var question))
            question = request.Sung ? new SungQuestion() : new StruckQuestion();
        question.Pose(request, pass, isSongHeld);
        return question;
    }

    public void Return(Question question) => (question.Request.Sung ? sung : struck).Push(question);
}
