namespace Vesk.App.Practice;

// The handles A and B.
public sealed partial class SliderController
{
    bool isDragLeft;
    bool isDragRight;

    // How things stood when the handle was pressed.
    bool isPlaying;
    bool isCountDowning;
    float timeValue;

    /// <summary>The drag holds the song, and has to release it.</summary>
    bool isHolding;

    float A => leftSlider.Value;

    float B => rightSlider.Value;

    /// <summary>The shortest loop.</summary>
    float OneMeasure => Tablature.measureValueInMusicWidth;

    bool WasRunning => isPlaying || isCountDowning;

    /// <summary>
    /// How things stand when the handle is let go: the learner may have tapped the play button meanwhile, and the song begins
    /// again by itself once the figures of a pass have been shown.
    /// </summary>
    bool GoesOn => practiceM.playToggle.IsOn && practiceM.state != E_States.Stopped;

    void PointerDownOnLeft()
    {
        if (isDragRight)
            return;
        isDragLeft = true;
        practiceM.SetStartTimeForPracticeModel(0);
        OnPointerDown(leftImage, rightSlider, "leftSlider");
        if (isPlaying)
            Hold();
    }

    void OnValueChangeOnLeft(float value)
    {
        ShowLoop();
        if (!isDragLeft)
            return;
        if (value > B - OneMeasure)
        {
            leftSlider.Value = B - OneMeasure;
            return;
        }
        slider.Value = A;
        RefreshViewOnLeftDrag();
    }

    void PointerUpOnLeft()
    {
        if (!isDragLeft)
            return;
        isDragLeft = false;
        OnPointerUp(leftImage, rightSlider);
        leftSlider.Value = Math.Min(slider.Value, B - OneMeasure);
        practiceM.SetStartTimeForPracticeModel(A);
        Release();
        if (GoesOn)
            practiceM.PlayOnStartTime();
        else
            Stand();
    }

    void PointerDownOnRight()
    {
        if (isDragLeft)
            return;
        isDragRight = true;
        timeValue = slider.Value;
        practiceM.SetEndTimeForPracticeModel(1);
        OnPointerDown(rightImage, leftSlider, "rightSlider");
    }

    void OnValueChangeOnRight(float value)
    {
        ShowLoop();
        if (!isDragRight)
            return;
        if (value < A + OneMeasure)
        {
            rightSlider.Value = A + OneMeasure;
            return;
        }
        if (WasRunning && B < slider.Value && !isHolding)
        {
            Hold();
            timeValue = slider.Value;
        }
        slider.Value = WasRunning ? Math.Min(B, timeValue) : A;
        if (!WasRunning || B < timeValue)
            RefreshViewOnRightDrag();
    }

    void PointerUpOnRight()
    {
        if (!isDragRight)
            return;
        isDragRight = false;
        OnPointerUp(rightImage, leftSlider);
        practiceM.SetEndTimeForPracticeModel(B);
        Release();
        if (WasRunning && B >= timeValue)
        {
            // The song stays where it is, also for whoever has paused during the drag.
            if (!practiceM.playToggle.IsOn)
                practiceM.ToggleOff();

            // This also starts a count-down again that the press has cut off.
            practiceM.PauseAudio();
            practiceM.PlayAudio();
        }
        else if (GoesOn)
        {
            practiceM.PlayOnStartTime();
        }
        else
        {
            Stand();
        }
    }

    void OnPointerDown(Image handle, Slider other, string action)
    {
        isPlaying = practiceM.IsPlaying();
        isCountDowning = practiceM.IsCountDown();
        handle.Color = yellowColor;
        other.Interactable = false;
        handleTf.Active = false;
        practiceM.CountDown.ResetCountDown();
        practiceM.Logs.LogAction(action);
    }

    void OnPointerUp(Image handle, Slider other)
    {
        handle.Color = blueColor;
        other.Interactable = true;
        handleTf.Active = true;
    }

    void Hold()
    {
        isHolding = true;
        practiceM.PauseAudio();
    }

    void Release()
    {
        if (isHolding)
            practiceM.PlayAudio();
        isHolding = false;
    }

    void Stand()
    {
        // Whoever has paused during the drag isn't heard as long as the drag holds the song.
        practiceM.ToggleOff();
        practiceM.PracticeDragToSeekTimeOnPause();
    }

    float ProcessingLeftSliderValue(float value)
    {
        var step = Tablature.beatValueInMusicWidth / FixedAmount;
        return step * MathF.Ceiling(value / step);
    }

    void RefreshViewOnLeftDrag()
    {
        var snapped = ProcessingLeftSliderValue(A);
        if (snapped < B - OneMeasure)
            RefreshView(snapped);
    }

    void RefreshViewOnRightDrag()
    {
        var snapped = ProcessingLeftSliderValue(B);
        if (snapped > A + OneMeasure)
            RefreshView(snapped);
    }

    void ShowLoop()
    {
        Node["Shades/Before"].SetAnchors(0, 0, A);
        Node["Band"].SetAnchors(0, A, B);
        Node["Shades/After"].SetAnchors(0, B, 1);
    }
}
