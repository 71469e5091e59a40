namespace Vesk.App.Account;

/// <summary>Where on earth a user is, in degrees.</summary>
public sealed record Location(float Latitude, float Longitude);
