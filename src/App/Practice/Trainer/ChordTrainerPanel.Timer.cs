/*
 * Shows the time left as a bar with a clock that slides along with its end. The page calls Init
 * for a new chord, feeds setElapsedTime as time passes, and calls BeginTick once the limit is
 * over; the hand then turns until the next Init stops it.
 */
using System.Collections;

namespace Vesk.App.Practice;

public sealed partial class ChordTrainerPanel
{
    /// <summary>The bar that shrinks while a chord is waited for, with a clock at its end.</summary>
    public sealed class Timer : Component
    {
        const float ClockDistance = 30;
        const float HandTick = 0.03f;
        const float HandStep = -5;

        Node _filled = null!;
        Image _clock = null!;
        Image _ptr = null!;
        Color _clockInitColor;
        float width;
        float _allTime;
        float _animTimeToEnd;

        /// <summary>Shows the whole time, with the hand at rest.</summary>
        /// <param name="animTimeToEnd">The last seconds, in which the clock brightens.</param>
        public void Init(float allTime, float animTimeToEnd)
        {
            _allTime = allTime;
            _animTimeToEnd = animTimeToEnd;
            Node.Active = true;
            StopRoutine(nameof(tickPtr));
            _ptr.Node.Rotation = 0;
            setElapsedTime(0);
        }

        public void setElapsedTime(float seconds)
        {
            // Time past the limit counts as nothing left. With 3 s in all and a last 0.5 s, 2.75 s
            // leave 0.25: the bar has a twelfth of its width, and the clock is halfway to white.
            var left = Math.Max(0, _allTime - seconds);
            _filled.Width = width * left / _allTime;
            _clock.Node.LocalPosition = _filled.LocalPosition - new Vector2(_filled.Width + ClockDistance, 0);
            _clock.Color = _ptr.Color = Color.Lerp(_clockInitColor, Color.White, Math.Max(0, 1 - left / _animTimeToEnd));
        }

        public void BeginTick() => RestartRoutine(tickPtr());

        protected override void OnCreate()
        {
            _filled = Node["_fill"];
            _clock = Node.Require<Image>("_clock");
            _ptr = Node.Require<Image>("_ptr");
            _clockInitColor = _clock.Color;
            // The full width, read before setElapsedTime first shrinks the bar; later widths are
            // shares of it.
            width = _filled.Width;
        }

        IEnumerator tickPtr()
        {
            var tick = Wait.Seconds(HandTick);
            while (true)
            {
                yield return tick;
                _ptr.Node.Rotation += HandStep;
            }
        }
    }
}
