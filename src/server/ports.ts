/** What the request layers need from the stores, which they must not import. `main.ts` connects it. */
export interface ServerPorts {
  /** `restarts` changes whenever somebody signs in or out, or all pages begin anew in another company. */
  getSession(): { token: string; restarts: number }
  /** Called when the server has refused this token. True if there is a newer one; otherwise the session has ended. */
  takeRefusal(token: string): Promise<boolean>
  /** The running check whether the user has switched company elsewhere. Gives false if the server cannot be asked. */
  runningCompanyCheck(): Promise<boolean> | undefined
  /** Called when the server has refused a request, perhaps since the user is no longer in the company. */
  checkCompany(): void
  /** Starts the token's life anew. */
  prolongSession(): void
  showFailure(dialog: { title?: string; content: string; showCancel?: boolean }): void
}

export let ports: ServerPorts

export function connectServer(filled: ServerPorts): void {
  ports = filled
}
