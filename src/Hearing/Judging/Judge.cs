namespace Vesk.Hearing;

/// <summary>Gives attacks to the open questions, each attack to one note only, and answers as soon as that is clear.</summary>
/// <param name="handBack">Gets each question once, when it is answered or dropped.</param>
sealed class Judge(Ear ear, Action<Question> handBack)
{
    const int MostQuestions = 64;
    const int MostRivals = 5;
    const int RememberedAnswers = 16;
    const double SameBeat = 0.04;
    const double UsualSpread = 0.07;
    const double MostTimingCost = 1.2;
    const double ClearlyNearer = 1.5;
    const double LongestWait = 0.3;

    // In the order in which they are due.
    readonly List<Question> open = new(MostQuestions);
    readonly (Attack Attack, double? Due)[] taken = new (Attack, double?)[RememberedAnswers];
    int answers;
    double meanLateness;
    double unevenness = UsualSpread;

    /// <summary>How late the learner always is. Whoever is now early and now late has no such habit.</summary>
    double Habit => Math.CopySign(Math.Max(0, Math.Abs(meanLateness) - unevenness), meanLateness);

    public void Ask(Question question)
    {
        for (var i = open.Count - 1; i >= 0; i--)
        {
            if (open[i].Request.Slot == question.Request.Slot)
                Answer(i, null);
        }
        if (open.Count == MostQuestions)
            Answer(0, null);
        var at = open.Count;
        while (at > 0 && open[at - 1].Request.Time > question.Request.Time)
            at--;
        foreach (var other in open)
        {
            if (AreTogether(question.Request.Time, other))
                question.Join(other);
        }
        open.Insert(at, question);
        question.Begin(ear);
    }

    public void Forget()
    {
        while (open.Count > 0)
            Answer(open.Count - 1, null);
        ear.Missed = 0;
    }

    public void Listen()
    {
        var expected = 0L;
        foreach (var question in open)
            expected |= question.Request.Accompanied ? -1 : question.Company;
        ear.OtherStrings.Listen(expected);
        foreach (var question in open)
            question.Listen(ear);
        for (var i = 0; i < open.Count;)
        {
            if (ClearAttack(i) is { } attack)
                Answer(i, attack);
            else if (open[i].IsOver && !AwaitsRival(i))
                Answer(i, BestShare(i, MostRivals, null, out _));
            else
                i++;
        }
    }

    /// <summary>Different notes on one beat, such as those of two hands, share their attack.</summary>
    static bool AreTogether(double? due, Question other) => due - other.Request.Time is > -SameBeat and < SameBeat;

    void Answer(int index, Attack? attack)
    {
        var question = open[index];
        open.RemoveAt(index);
        ear.Missed = attack is null ? ear.Missed + 1 : 0;
        if (attack is { } played)
        {
            taken[answers++ % RememberedAnswers] = (played, question.Request.Time);
            var off = Math.Clamp(played.Lateness, -0.12, 0.12) - meanLateness;
            unevenness += 0.15 * (Math.Abs(off) - unevenness);
            meanLateness += 0.15 * off;
        }
        question.Answer = attack;
        handBack(question);
    }

    /// <summary>
    /// An attack's score, less something for lying far from the learner's habit; negative when it is spoken for.
    /// </summary>
    double Worth(Question question, Attack attack)
    {
        foreach (var (other, due) in taken.AsSpan(0, Math.Min(answers, RememberedAnswers)))
        {
            if (other.Overlaps(attack) && !AreTogether(due, question))
                return -1;
        }
        var off = question.IsWaiting(ear, attack.Sample) ? 0 : (attack.Lateness - Habit) / UsualSpread;
        return attack.Score - off * off / (2 + off * off / MostTimingCost);
    }

    Attack? ClearAttack(int index)
    {
        var question = open[index];
        foreach (var attack in question.Attacks)
        {
            if (Worth(question, attack) > 0 && !IsContested(index, attack))
                return attack;
        }
        return null;
    }

    /// <summary>Whether an attack could as well be meant for another open note.</summary>
    bool IsContested(int index, Attack attack)
    {
        var question = open[index];
        if (question.IsWaiting(ear, attack.Sample))
            return false;
        var off = Math.Abs(attack.Lateness - Habit);
        for (var i = 0; i < open.Count; i++)
        {
            var lateness = open[i].Lateness(ear, attack.Sample);
            if (i == index || !open[i].IsWithinWindow(lateness) || AreTogether(question.Request.Time, open[i]))
                continue;
            var otherOff = Math.Abs(lateness - Habit);
            var isAlike = (open[i].PitchClasses & question.PitchClasses) != 0;
            if (isAlike ? otherOff < ClearlyNearer * off : i < index && otherOff < off)
                return true;
        }
        return false;
    }

    bool AwaitsRival(int index)
    {
        var question = open[index];
        if (!(question.Lateness(ear, ear.Listener.Count) < question.Request.Window + LongestWait))
            return false;
        foreach (var attack in question.Attacks)
        {
            if (Worth(question, attack) > 0 && IsContested(index, attack))
                return true;
        }
        return false;
    }

    /// <summary>
    /// The attack, if any, that a question gets in the best way of sharing attacks among it and those after it.
    /// </summary>
    Attack? BestShare(int index, int depth, Attack? previous, out double total)
    {
        total = 0;
        if (index == open.Count || depth == 0)
            return null;
        Attack? best = null;
        BestShare(index + 1, depth - 1, previous, out total);
        foreach (var attack in open[index].Attacks)
        {
            var worth = Worth(open[index], attack);
            if (worth <= 0 || previous is { } before && (attack.Sample < before.Sample || attack.Overlaps(before)))
                continue;
            var sharesBeat = index + 1 < open.Count && AreTogether(open[index].Request.Time, open[index + 1]);
            BestShare(index + 1, depth - 1, sharesBeat ? previous : attack, out var rest);
            if (worth + rest > total)
            {
                best = attack;
                total = worth + rest;
            }
        }
        return best;
    }
}
