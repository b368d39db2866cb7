/** What the request layers need of the rooms above them. `main.ts` fills it in. */
export interface ServerPorts {
  /** The present token, and a number that changes whenever somebody signs in or out. */
  getSession(): { token: string; id: number }
  /** Forgets the session and stops its timers, without opening a page. */
  endSession(): void
  /** Starts the token's life anew. */
  slideSession(): void
  showFailure(dialog: { title?: string; content: string; showCancel: boolean }): void
}

export let ports: ServerPorts

export function connectServer(filled: ServerPorts): void {
  ports = filled
}
