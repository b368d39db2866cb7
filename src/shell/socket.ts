// One WebSocket, from its opening to its end. On a bad network it may die unnoticed, so it is pinged.
import { NETWORK_TIMEOUT } from './http'

const PING_PERIOD = 20_000
const MOST_UNANSWERED = 2

interface SocketListeners {
  onOpen(): void
  onText(text: string): void
  /** Called at most once, and not after `close`. No listener is called afterwards. */
  onLost(): void
}

export interface Socket {
  /** No listener is called afterwards. */
  close(): void
}

/** `address` may be relative, or start with "http". */
export function openSocket(address: string, protocol: string, listeners: SocketListeners): Socket {
  let socket: WebSocket | undefined
  let timer = setTimeout(lose, NETWORK_TIMEOUT)
  let unanswered = 0

  function close(): void {
    clearTimeout(timer)
    if (!socket) return
    socket.onopen = socket.onmessage = socket.onerror = socket.onclose = null
    socket.close()
  }

  function lose(): void {
    close()
    listeners.onLost()
  }

  function setTimer(wait: number, next: () => void): void {
    clearTimeout(timer)
    timer = setTimeout(next, wait)
  }

  function ping(): void {
    if (socket?.readyState !== WebSocket.OPEN || unanswered >= MOST_UNANSWERED) {
      lose()
      return
    }
    unanswered++
    socket.send('PING')
    setTimer(PING_PERIOD, ping)
  }

  try {
    socket = new WebSocket(new URL(address, location.href).href.replace(/^http/, 'ws'), protocol)
    socket.onerror = socket.onclose = lose
    socket.onopen = () => {
      setTimer(PING_PERIOD, ping)
      listeners.onOpen()
    }
    socket.onmessage = ({ data }) => {
      unanswered = 0
      if (typeof data === 'string' && data !== 'PONG') listeners.onText(data)
    }
  } catch {
    // The browser refuses the address or the protocol. The error is not reported: it would show the protocol, a secret.
    setTimer(0, lose)
  }
  return { close }
}
