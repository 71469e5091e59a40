/*
 * Simulates a learner who takes the lessons of a world in order, and collects a Problem for each
 * rule that a lesson breaks. The constructor does the whole walk and Faults returns the list. Walk
 * goes through the courses of a grade and Take sends each lesson to Watch, Train or Study, which
 * compare its terms with the learner's experience and then add to it. That experience lasts across
 * grades, so the order of grades, courses and lessons decides the result.
 */
using Vesk.Server;

namespace Vesk.Songs;

/// <summary>
/// Walks through the courses of an instrument as a learner does, and finds lessons that ask for what nobody has taught, for too
/// much at once or for nothing new, and texts that promise what isn't there.
/// </summary>
public sealed class CourseCheck
{
    const int MostWithoutNews = 2;
    const string Promise = "its text promises";

    readonly SongSources sources;
    readonly Syllabus syllabus;
    readonly Experience learner = new();
    readonly List<Problem> faults = [];
    int withoutNews;

    CourseCheck(SongSources sources, World world)
    {
        this.sources = sources;
        syllabus = Syllabus.Of(world.Instrument);
        foreach (var grade in world.Grades)
            Walk(grade);
    }

    public static List<Problem> Faults(SongSources sources, World world) => new CourseCheck(sources, world).faults;

    void Walk(Grade grade)
    {
        // Clips count as shown only within their grade, whereas what they taught stays known.
        var shown = new HashSet<string>();
        // Courses are paired by position. The practice songs come after the lessons of their
        // course and are measured by what is known then, but teach nothing themselves.
        foreach (var (course, practice) in grade.StudyMap.Courses.Zip(grade.PracticeMap!.Courses))
        {
            var held = new HashSet<string>();
            foreach (var lesson in course.Lessons)
            {
                HashSet<string> terms = [.. Take(lesson, shown)];
                Forbid(lesson.Place, Promise, syllabus.Missing(lesson.Name.Simplified + lesson.Description.Simplified, terms));
                // Clips don't count here: what a course's description promises must occur in its
                // songs or trainers.
                if (lesson is not VideoLesson)
                    held.UnionWith(terms);
            }
            Forbid(course.Place, Promise, syllabus.Missing(course.Description.Simplified, held));
            foreach (var song in practice.Lessons.OfType<SongLesson>())
                Forbid(song.Place, $"{song.Song.Name} is beyond its course with", syllabus.NeedsOf(Arrange(song)).Except(learner.Known));
        }
    }

    /// <returns>What the lesson is about.</returns>
    IEnumerable<string> Take(Lesson lesson, HashSet<string> shown)
    {
        if (lesson is SongLesson song)
            return Study(song, shown);
        // A clip or trainer between songs breaks up the row, so the count starts again.
        withoutNews = 0;
        return lesson is GameLesson trainer ? Train(trainer) : Watch(((VideoLesson)lesson).Video, shown);
    }

    string[] Watch(Video clip, HashSet<string> shown)
    {
        shown.Add(clip.Clip);
        learner.Known.UnionWith(ClipTeaching.Of(clip));
        return ClipTeaching.Of(clip);
    }

    List<string> Train(GameLesson trainer)
    {
        var terms = syllabus.TaughtBy(trainer).ToList();
        var added = terms.Except(learner.Known).ToList();
        Forbid(trainer.Place, "too much at once:", syllabus.IsTooMuch(trainer, added) ? added : []);
        learner.Known.UnionWith(added);
        return terms;
    }

    List<string> Study(SongLesson lesson, HashSet<string> shown)
    {
        var guides = lesson.Guides.Select(guide => guide.Whole).ToList();
        if (syllabus.NeedsGuidesShown)
            Forbid(lesson.Place, "no lesson has shown its guide", guides.Select(clip => clip.Clip).Except(shown));
        // Guides come with the song, so their terms are known before its needs are compared.
        learner.Known.UnionWith(guides.SelectMany(ClipTeaching.Of));

        var song = Arrange(lesson);
        var needs = syllabus.NeedsOf(song).Distinct().ToList();
        var added = needs.Except(learner.Known).ToList();
        // The first song has nothing to be measured against: the shortest step is still infinite,
        // and any song would look too quick.
        if (learner.Played.Count > 0)
        {
            Forbid(lesson.Place, "nobody has taught", added.Where(term => !syllabus.ComesWithSongs(term)));
            Forbid(lesson.Place, "too much at once:", syllabus.IsTooMuch(song, added, learner.Known) ? added : []);
            Forbid(lesson.Place, "too hard:", syllabus.TooHard(song, learner));
        }

        // This must come before learner.Add, after which none of the song's terms would be new.
        // The third song without news is the first one reported.
        withoutNews = learner.IsNews(song, needs) ? 0 : withoutNews + 1;
        if (withoutNews > MostWithoutNews)
            faults.Add(lesson.Place.Problem($"the {withoutNews}. song in a row without anything new"));
        learner.Add(song, needs);
        return needs;
    }

    Song Arrange(SongLesson lesson) => sources.Arrange(SongName.Parse(lesson.Song.Name));

    void Forbid(Place place, string fault, IEnumerable<string> terms)
    {
        // The terms are evaluated here at once, before the caller changes what the learner knows.
        if (terms.Distinct().ToList() is [_, ..] found)
            faults.Add(place.Problem($"{fault} {string.Join(", ", found)}"));
    }
}
