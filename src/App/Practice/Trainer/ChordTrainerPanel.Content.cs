/*
 * Runs one chord from its display to its grade. The trainer calls Init to fill the page and
 * StartTimer to start the clock; OnCreate must have run before, since Init uses the nodes it looks
 * up. From then on either a reading passed to refreshProgress or a click on skip leads to
 * finishWithEmotion, which shows the grade and after a pause hands control back through
 * trainer.FinishOne. _refreshEnabled marks the span in which the page takes an answer, and
 * _playingSound suspends listening while the example sounds.
 */
using System.Collections;

namespace Vesk.App.Practice;

public sealed partial class ChordTrainerPanel
{
    /// <summary>One page of the trainer: a chord with its diagram, tip, examples and countdown.</summary>
    public sealed class Content : Component
    {
        /// <summary>The smoothed count at which a string is taken as held.</summary>
        const int HeldCount = 12;
        const float GradeSeconds = 1;
        const float ExampleSeconds = 2.6f;
        const string Missed = "miss";

        ChordTrainerPanel trainer = null!;
        TrainerBoard _fills = null!;
        Timer _timer = null!;
        Animator _animator = null!;
        AudioSource example = null!;
        RawImage _emotionImg = null!;
        Image _chordNameBg = null!;
        Node _skipBtn = null!;
        Node _neckLight = null!;
        Color restingColor;
        float _elapsedTime;
        bool _playingSound;
        /// <summary>
        /// Set by Init and cleared by finishWithEmotion, so one chord is graded once. The trainer
        /// has its own flag of this name, and a strum counts only while both are set.
        /// </summary>
        bool _refreshEnabled;

        /// <summary>The pitch of each string; -1 for one that is not played.</summary>
        public int[] currChordMidi { get; private set; } = [];

        // The microphone hears the example too.
        public bool IsListening => _refreshEnabled && !_playingSound;

        /// <summary>The time for full points is over.</summary>
        public bool IsOverdue => _skipBtn.Active;

        public void Init(int idx)
        {
            SetCurrChord(trainer.chordsFromServer[idx]);
            SetColorForSomeImgs(false);
            _elapsedTime = 0;
            _refreshEnabled = true;
            _timer.Init(trainer.TIME_LIMIT, TrainerRules.VERY_GOOD_BEFORE_END);
            // Hiding the skip button also resets IsOverdue, which reads nothing else.
            _skipBtn.Active = _emotionImg.Node.Active = false;
            _neckLight.Active = true;
        }

        public void StartTimer() => RestartRoutine(updateTimer());

        /// <summary>
        /// Takes one count per string, indexed as in currChordMidi. The sounding strings must all
        /// reach HeldCount in the same reading; a count of 6 lights half of a string, and muted
        /// strings are ignored.
        /// </summary>
        public void refreshProgress(int[] counts)
        {
            var isPlayed = true;
            foreach (var index in SoundingStrings())
            {
                _fills.Fill(index, (float)counts[index] / HeldCount);
                isPlayed &= counts[index] >= HeldCount;
            }
            if (!isPlayed)
                return;
            // With a limit of 3 s, 2.4 s gives 100 points, 2.7 s gives 80 and 3.01 s gives 60.
            var (grade, points) = TrainerRules.Judge(_elapsedTime, trainer.TIME_LIMIT);
            trainer.AddScore(points);
            SetColorForSomeImgs(true);
            finishWithEmotion(grade);
        }

        public void playBtn_Click()
        {
            if (!_refreshEnabled)
                return;
            // Makes IsListening false, so updateTimer stops adding time and readings are dropped
            // until EndExample.
            _playingSound = true;
            _fills.Clear();
            example.Play();
            _animator.Play("playSound");
            RestartRoutine(stopSound());
        }

        public void skipBtn_Click()
        {
            if (!_refreshEnabled)
                return;
            // A pending stopSound would otherwise stop the animator later, and _playingSound would
            // stay set until then.
            if (_playingSound)
                EndExample();
            trainer.CountSkip();
            finishWithEmotion(Missed);
        }

        /// <summary>Leaves the neck to the next chord.</summary>
        public void LeaveNeck()
        {
            _fills.Clear();
            _neckLight.Active = false;
        }

        protected override void OnCreate()
        {
            trainer = Node.GetAbove<ChordTrainerPanel>()!;
            _fills = Node.Require<TrainerBoard>("_fills");
            _timer = Node.Require<Timer>("_timer");
            _animator = Node.Require<Animator>();
            example = Node.Require<AudioSource>();
            _emotionImg = Node.Require<RawImage>("_emotions");
            _chordNameBg = Node.Require<Image>("_chordName/_bg");
            _skipBtn = Node["_skipBtn"];
            _neckLight = Node["_bk"];
            // Read before SetColorForSomeImgs first paints; the rails go back to this colour too.
            restingColor = _chordNameBg.Color;
        }

        IEnumerable<int> SoundingStrings() =>
            Enumerable.Range(0, currChordMidi.Length).Where(index => currChordMidi[index] != TrainerShape.Muted);

        void SetCurrChord(JsonTree entry)
        {
            var name = entry["chord"].Text;
            // Not null here, because OnOpen keeps just the entries for which getChordTemp finds a
            // shape.
            var shape = trainer.getChordTemp(name)!;
            var key = name.Replace("#", "Sharp");
            currChordMidi = shape.Pitches;
            _fills.Show(shape);
            Node.Require<Text>("_chordNameTxt").Value = shape.Title;
            // The column is narrow: a line for each clause reads better than a break inside a word.
            Node.Require<Text>("_tips").Value = entry["tips"].Text.Replace("，", "，\n").Replace("：", "：\n");
            Node.Require<RawImage>("_demo").Texture = trainer.bundle?.Load<Texture>($"img_{key}");
            example.Clip = trainer.bundle?.Load<AudioClip>($"audio_{key}");
        }

        void SetColorForSomeImgs(bool used)
        {
            foreach (var image in new[] { _chordNameBg, Node.Require<Image>("_rail1"), Node.Require<Image>("_rail2") })
                image.Color = used ? TrainerBoard.fillColor : restingColor;
        }

        void finishWithEmotion(string grade)
        {
            _refreshEnabled = false;
            // The routine watches the trainer, not this page, so left alive it could count on and
            // show the skip button once the next page listens.
            StopRoutine(nameof(updateTimer));
            _skipBtn.Active = _timer.Node.Active = false;
            _emotionImg.Node.Active = true;
            _emotionImg.Texture = trainer.emotionBundle?.Load<Texture>(grade);
            _emotionImg.SetNativeSize();
            _animator.Play(grade == Missed ? "miss" : "pass");
            After(GradeSeconds, trainer.FinishOne);
        }

        void EndExample()
        {
            StopRoutine(nameof(stopSound));
            _playingSound = false;
            example.Stop();
            _animator.Seek(float.MaxValue);
            _animator.Stop();

            // What the microphone has heard of the example must not count for the learner.
            trainer.ListenForCurrentChord();
        }

        IEnumerator updateTimer()
        {
            // Leaves on the first frame past the limit, say at 3.01 of 3 s. _elapsedTime then
            // stands still above the limit, so Judge keeps giving the late grade however long the
            // learner still takes.
            while (_elapsedTime <= trainer.TIME_LIMIT)
            {
                yield return null;
                if (!trainer.IsListening)
                    continue;
                _elapsedTime += Clock.DeltaTime;
                _timer.setElapsedTime(_elapsedTime);
            }
            _timer.BeginTick();
            _skipBtn.Active = true;
        }

        IEnumerator stopSound()
        {
            yield return Wait.Seconds(ExampleSeconds);
            EndExample();
        }
    }
}
