global using System.Numerics;
global using Vesk.App.Framework;
global using Vesk.App.Net;
global using Vesk.Scene;
