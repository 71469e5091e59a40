namespace Vesk.Hearing;

/// <summary>Something for the audio thread to do, or a question for its judge; those are frequent and need no closure.</summary>
readonly record struct Order(Action? Action, Question? Question = null);
