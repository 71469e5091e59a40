/*
 * Measures a real server process on one temporary data folder: its start, its reply times under
 * load, and whether reports survive when it is killed. Learners run on threads of their own, each
 * sending its next report only after the last was answered and counting the answers per song. An
 * audit then compares those counts with the play counts that the server has stored. The phases run
 * in sequence, each launching its own server on the same folder.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using Vesk.Protocol;
using Vesk.Server.Tests;

namespace Vesk.Benchmarks;

/// <summary>
/// Ten learners report lessons to a server process as fast as they can, first in peace, then while it is killed.
/// </summary>
public sealed class ServerBenchmark : IBenchmark
{
    const int Learners = 10;
    const int ReportsEach = 300;
    const int Kills = 50;
    const double LimitMilliseconds = 50;

    public string Group => "server";

    public void Run(Report report)
    {
        var folder = Directory.CreateTempSubdirectory("vesk-benchmark-");
        try
        {
            // Measured once and before all else, because only the first launch finds the folder
            // empty; the starts after it have a tighter limit.
            report.AtMost("server.first-start-ms", TimeToFirstReply(folder.FullName), 1000);
            report.AtMost("server.start-ms", Report.MedianOfFive(() => TimeToFirstReply(folder.FullName)), 700);
            MeasureLoad(report, folder.FullName);
            MeasureKills(report, folder.FullName);
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }

    static double TimeToFirstReply(string data)
    {
        using var app = new TestClient(data);
        // The client exists before the clock starts, so the time covers launching the server and
        // its first reply.
        var watch = Stopwatch.StartNew();
        using var server = Launch(data);
        app.Get("user/getRSAPublicKey");
        return watch.Elapsed.TotalMilliseconds;
    }

    static void MeasureLoad(Report report, string data)
    {
        using var server = Launch(data);
        using var logger = new TestClient(data);
        var learners = SignIn(data);
        var reportTimes = new ConcurrentBag<double>();
        var logTimes = new List<double>();

        // Ten learners with 300 answered reports each give 3000 times, collected in a bag because
        // the threads add to it at once.
        var load = OnThreads(learners, learner =>
        {
            while (learner.Acknowledged < ReportsEach)
                reportTimes.Add(Time(learner.ReportNext));
        });
        // This thread writes logs while the learners report, pausing up to 2 ms between posts. The
        // body runs before the first check, so there is at least one time for the percentile.
        // Waiting also rethrows what a learner's thread has thrown.
        do
        {
            logTimes.Add(Time(() => logger.Post("/log/logs/create", new { logType = "benchmark" })));
        }
        while (!load.Wait(TimeSpan.FromMilliseconds(2)));

        report.AtMost("server.report-p99-ms", Percentile99(reportTimes), LimitMilliseconds);
        report.AtMost("server.log-p99-ms", Percentile99(logTimes), LimitMilliseconds);
        Audit(report, "server.reports", learners);
    }

    static void MeasureKills(Report report, string data)
    {
        // Replaced after each kill, so a using declaration won't do; the finally block disposes of
        // the one that is current.
        var server = Launch(data);
        try
        {
            var learners = SignIn(data);
            using var enough = new CancellationTokenSource();
            var load = OnThreads(learners, learner =>
            {
                while (!enough.IsCancellationRequested)
                    learner.ReportNext();
            });

            for (var kill = 0; kill < Kills; kill++)
            {
                // Each process gets to work before it dies, at a moment that differs from kill to kill.
                var goal = learners.Sum(learner => learner.Acknowledged) + Random.Shared.Next(Learners, 10 * Learners);
                // The goal lies 10 to 99 answers ahead. A failed learner ends the wait too, since
                // its thread has stopped and the goal might never be reached.
                SpinWait.SpinUntil(() =>
                    learners.Sum(learner => learner.Acknowledged) >= goal || learners.Any(learner => learner.HasFailed));
                server.Process!.Kill();
                server.Dispose();
                // Starts on the same folder, so the new process has to serve what its killed
                // predecessor stored. The learners meanwhile repeat their open reports.
                server = Launch(data);
            }

            // Learners look at the token only between reports, so the last server must stay up
            // until each has its final answer.
            enough.Cancel();
            load.Wait();
            // Each of the 50 kills waits for at least 10 more answers, so a full run reaches 500;
            // less means that learners failed on the way.
            report.AtLeast("server.killed-acknowledged", learners.Sum(learner => learner.Acknowledged), Kills * Learners);
            Audit(report, "server.killed", learners);
        }
        finally
        {
            server.Dispose();
        }
    }

    /// <summary>
    /// Adds up losses and doubles separately, so that one can't cancel the other: 29 stored of 30
    /// answered counts as one missing, 31 as one twice. It disposes of the learners, so nothing may
    /// use them afterwards.
    /// </summary>
    static void Audit(Report report, string name, List<BusyLearner> learners)
    {
        var surplus = learners.SelectMany(learner => learner.StoredMinusAcknowledged()).ToList();
        report.AtMost($"{name}-missing", surplus.Sum(count => Math.Max(-count, 0)), 0);
        report.AtMost($"{name}-twice", surplus.Sum(count => Math.Max(count, 0)), 0);
        learners.ForEach(learner => learner.Dispose());
    }

    static List<BusyLearner> SignIn(string data) =>
        [.. Enumerable.Range(0, Learners).Select(_ => new BusyLearner(data))];

    /// <summary>
    /// The work blocks on replies for long stretches, so each learner gets a thread of its own
    /// instead of holding up the pool.
    /// </summary>
    static Task OnThreads(List<BusyLearner> learners, Action<BusyLearner> work) =>
        Task.WhenAll(learners.Select(learner => Task.Factory.StartNew(() => work(learner), TaskCreationOptions.LongRunning)));

    static ServerLauncher Launch(string data)
    {
        var server = new ServerLauncher(data);
        // Connects once and drops the connection, so callers get a server only after the
        // connecting has succeeded.
        server.ConnectAsync(CancellationToken.None).GetAwaiter().GetResult().Dispose();
        return server;
    }

    static double Time(Action action)
    {
        var start = Stopwatch.GetTimestamp();
        action();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    /// <summary>
    /// Of 3000 sorted times this takes index 2970, leaving 29 slower ones. An empty collection
    /// would throw.
    /// </summary>
    static double Percentile99(IReadOnlyCollection<double> times) => times.Order().ElementAt((int)(times.Count * 0.99));

    /// <summary>Goes round the songs of a course and repeats a report, as the app does, until it has been answered.</summary>
    sealed class BusyLearner : IDisposable
    {
        readonly TestClient app;
        readonly List<string> songs;
        /// <summary>
        /// Answered reports by the song's position in the list. Only the learner's own thread
        /// writes them, while the thread that kills servers reads their sum.
        /// </summary>
        readonly int[] counts;

        public BusyLearner(string data)
        {
            app = new TestClient(data).SignIn();
            songs = Songs().Texts("_id");
            counts = new int[songs.Count];
        }

        public int Acknowledged => counts.Sum();

        public bool HasFailed { get; private set; }

        public void ReportNext()
        {
            // The total of answers picks the song in turn: with 4 songs and 5 answers, the next is
            // index 1. It moves on only after a success.
            var song = Acknowledged % songs.Count;
            var fields = new { lessonId = songs[song], lessonType = "practice", score = Random.Shared.NextSingle() };
            // Made once for all tries of a report. With a new id each time, a report that was
            // stored but whose answer got lost would look like another one.
            var requestId = Headers.NewRequestId();
            Answer? answer;
            while ((answer = TrySend(fields, requestId)) is null)
                Thread.Sleep(20);

            HasFailed = answer.Status != (int)HttpStatusCode.OK;
            // On any status but OK the exception leaves the count as it was. The flag is set
            // first, so that the waiting thread can see the failure.
            counts[song] += HasFailed ? throw new InvalidOperationException(answer.Body) : 1;
        }

        /// <summary>
        /// Pairs by position, so the server must list the songs in the same order as at sign-in.
        /// Counts start at 0, so the learner must have no earlier plays either.
        /// </summary>
        public IEnumerable<int> StoredMinusAcknowledged() => Songs().Zip(counts, (song, count) => song.Int("playTimes") - count);

        public void Dispose() => app.Dispose();

        List<System.Text.Json.Nodes.JsonNode> Songs() =>
            app.Lessons("GuitarStudyMap", 14).FindAll(lesson => lesson.Text("lessonType") == "practice");

        /// <summary>
        /// Null stands for a broken connection, as while the server is down, and makes the caller
        /// try again; other exceptions end the learner's thread.
        /// </summary>
        Answer? TrySend(object fields, string requestId)
        {
            try
            {
                return app.TryPost("progress/createOne", fields, requestId);
            }
            catch (Exception error) when (error is HttpRequestException or SocketException or IOException)
            {
                return null;
            }
        }
    }
}
