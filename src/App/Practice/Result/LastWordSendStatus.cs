namespace Vesk.App.Practice;

/// <summary>How far the message about a run has come.</summary>
public enum LastWordSendStatus { BeforeSend, Sending, AfterSend }
