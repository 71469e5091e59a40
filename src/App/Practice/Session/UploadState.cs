namespace Vesk.App.Practice;

/// <summary>Whether the recording of the last performance has been shared.</summary>
public enum UploadState { noupload = 0, uploaded = 1 }
