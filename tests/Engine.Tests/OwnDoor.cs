using System.Net;
using System.Net.Sockets;

namespace Streetlore.Tests;

/// <summary>Listens at a port that nobody else has, however many tests run at a time.</summary>
static class OwnDoor
{
    public static HttpListener Open(out string address)
    {
        while (true)
        {
            using (var probe = new TcpListener(IPAddress.Loopback, 0))
            {
                probe.Start();
                address = $"http://127.0.0.1:{((IPEndPoint)probe.LocalEndpoint).Port}/";
            }
            var listener = new HttpListener { Prefixes = { address } };
            try
            {
                listener.Start();
                return listener;
            }
            catch (HttpListenerException) { }               // somebody was quicker
        }
    }
}
