/** What the request layers need of the rooms above them. `main.ts` fills it in. */
export interface ServerPorts {
  /**
   * `id` changes whenever somebody signs in or out, or all pages begin anew in another company. While it is suspended,
   * nothing is sent.
   */
  getSession(): { token: string; id: number; isSuspended: boolean }
  /** The server has refused this token. True if there is a newer one; otherwise the session ends, and its pages with it. */
  outlivesRefusal(token: string): Promise<boolean>
  /** Whoever has come back may have switched company elsewhere. Gives false if the server cannot be asked. */
  runningCompanyCheck(): Promise<boolean> | undefined
  /** The server has refused something, perhaps since the user is no longer in the company. */
  checkCompany(): void
  /** Starts the token's life anew. */
  slideSession(): void
  showFailure(dialog: { title?: string; content: string; showCancel: boolean }): void
}

export let ports: ServerPorts

export function connectServer(filled: ServerPorts): void {
  ports = filled
}
