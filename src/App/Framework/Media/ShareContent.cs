namespace Vesk.App.Framework;

/// <summary>What is shared: a page with its picture's address, or else a file.</summary>
public sealed record ShareContent(string Picture, string PageUrl = "", string Title = "", string Text = "");
