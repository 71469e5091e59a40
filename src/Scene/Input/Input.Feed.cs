using System.Numerics;

namespace Vesk.Scene;

// The host's side. What it reports waits in a queue until the next frame begins.
public sealed partial class Input
{
    readonly Queue<Report> reports = [];

    enum Kind { Press, Move, Release, Cancel, Scroll, PressKey, HoldKey, ReleaseKey, Type, Compose, ReleaseAll }

    readonly record struct Report(
        Kind Kind, int Id = 0, Vector2 Vector = default, Key Key = Key.None, KeyModifiers Modifiers = default, string Text = "");

    public void Press(int id, Vector2 position) => reports.Enqueue(new(Kind.Press, id, position));

    public void Move(int id, Vector2 position) => reports.Enqueue(new(Kind.Move, id, position));

    public void Release(int id, Vector2 position) => reports.Enqueue(new(Kind.Release, id, position));

    /// <summary>Ends a touch without a click.</summary>
    public void Cancel(int id) => reports.Enqueue(new(Kind.Cancel, id));

    public void Scroll(Vector2 notches) => reports.Enqueue(new(Kind.Scroll, Vector: notches));

    /// <summary>To be called for the repeats of a held key, too.</summary>
    public void PressKey(Key key, KeyModifiers modifiers = KeyModifiers.None) =>
        reports.Enqueue(new(Kind.PressKey, Key: key, Modifiers: modifiers));

    /// <summary>For a press that the host takes itself, so that its repeats are no press either.</summary>
    public void HoldKey(Key key) => reports.Enqueue(new(Kind.HoldKey, Key: key));

    public void ReleaseKey(Key key) => reports.Enqueue(new(Kind.ReleaseKey, Key: key));

    public void Type(string text) => reports.Enqueue(new(Kind.Type, Text: text));

    /// <summary>Shows what an input method has gathered so far; an empty text ends that.</summary>
    public void Compose(string text) => reports.Enqueue(new(Kind.Compose, Text: text));

    /// <summary>Lets go of every touch, key and input method, for when the window loses the focus.</summary>
    public void ReleaseAll() => reports.Enqueue(new(Kind.ReleaseAll));

    void BeginFrame()
    {
        touches.RemoveAll(static touch => touch.IsOver);
        for (var i = 0; i < touches.Count; i++)
            touches[i] = touches[i] with { Phase = TouchPhase.Stationary, Delta = default };
        newKeys.Clear();
        Wheel = default;

        while (reports.TryPeek(out var report) && !MustWait(report))
        {
            Apply(reports.Dequeue());
            LastUse = Stage.Current.Clock.Time;
        }
        if (touches.Count > 0)
            PointerPosition = touches[0].Position;
    }

    // However quick a tap is, its beginning and its end each get a frame, and typing that follows finds the field focused.
    bool MustWait(in Report report)
    {
        var ofOneTouch = report.Kind is Kind.Press or Kind.Move or Kind.Release or Kind.Cancel;
        foreach (var touch in touches)
        {
            if ((touch.Phase == TouchPhase.Began || touch.IsOver) && (!ofOneTouch || touch.Id == report.Id))
                return true;
        }
        return false;
    }

    void Apply(in Report report)
    {
        switch (report.Kind)
        {
            case Kind.Press or Kind.Move or Kind.Release:
                ApplyPointer(report);
                break;
            case Kind.Cancel:
                CancelTouch(IndexOf(report.Id));
                break;
            case Kind.Scroll:
                Wheel += report.Vector;
                break;
            case Kind.PressKey:
                ApplyKey(report.Key, report.Modifiers);
                break;
            case Kind.HoldKey:
                heldKeys.Add(report.Key);
                break;
            case Kind.ReleaseKey:
                heldKeys.Remove(report.Key);
                break;
            case Kind.Type:
                // Whoever types has let go of these, though an input method may lose their release in a long frame.
                heldKeys.Remove(Key.Enter);
                heldKeys.Remove(Key.Escape);
                TextReceiver?.OnText(report.Text);
                break;
            case Kind.Compose:
                TextReceiver?.OnComposition(report.Text);
                break;
            case Kind.ReleaseAll:
                for (var i = 0; i < touches.Count; i++)
                    CancelTouch(i);
                heldKeys.Clear();
                TextReceiver?.KeepComposition();
                break;
        }
    }

    void ApplyPointer(in Report report)
    {
        PointerPosition = report.Vector;
        if (report.Id == Mouse)
            MousePosition = report.Vector;

        var index = IndexOf(report.Id);
        if (index < 0)
        {
            if (report.Kind == Kind.Press)
            {
                touches.Add(new Touch(report.Id, TouchPhase.Began, report.Vector));
                IsByKeyboard = false;
            }
            return;
        }

        var delta = touches[index].Delta + report.Vector - touches[index].Position;
        var phase = report.Kind == Kind.Release ? TouchPhase.Ended : delta == default ? TouchPhase.Stationary : TouchPhase.Moved;
        touches[index] = new Touch(report.Id, phase, report.Vector, delta);
    }

    void ApplyKey(Key key, KeyModifiers modifiers)
    {
        var isNew = heldKeys.Add(key);
        var pointer = Stage.Current.Shared<PointerDispatcher>();
        IsByKeyboard = true;

        // A hand that holds a key in a text field doesn't rest. Elsewhere a book may lie on the keyboard.
        if (!isNew && TextReceiver is not null)
            pointer.NoteTouch();

        if (TextReceiver is { } receiver && !(isNew && pointer.IsForBoxOverSelected(key)))
            receiver.OnKey(key, modifiers, isRepeat: !isNew);
        else if (key == Key.Tab)
            InputField.FocusNext(null, modifiers.HasFlag(KeyModifiers.Shift));
        else if (isNew)
            newKeys.Add(key);
    }

    void CancelTouch(int index)
    {
        if (index >= 0)
            touches[index] = touches[index] with { Phase = TouchPhase.Canceled };
    }

    int IndexOf(int id)
    {
        for (var i = 0; i < touches.Count; i++)
        {
            if (touches[i].Id == id)
                return i;
        }
        return -1;
    }
}
