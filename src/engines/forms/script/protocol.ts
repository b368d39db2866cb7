// What the page and the interpreter's worker say to each other. Every call gets exactly one reply. Before the reply comes
// "begun", as soon as the script itself starts to work.

/** One element of the mirror that a script sees in place of the page. */
export interface MirrorElement {
  key: string
  tag: string
  attributes: Record<string, string>
  value?: string
  text?: string
  children: string[]
}

export const ROOT_KEY = 'root'

export type Task =
  | { kind: 'run'; script: string }
  | { kind: 'event'; type: string; key: string }
  /** Runs the timer that is due next, and all that are overdue. */
  | { kind: 'tick' }

export interface Call {
  task: Task
  changed: MirrorElement[]
  removed: string[]
}

/** What a script has done, by the keys of the elements. */
export interface Effects {
  writes: [key: string, value: string][]
  clicks: string[]
}

export interface RealmState {
  /** The kinds of event that the script listens to. */
  heard: string[]
  /** In ms, from the beginning of the task. */
  nextTimer?: number
  /** A timeout of under a second is waiting: the script has not finished yet. */
  isUnfinished: boolean
}

/** A script that throws keeps its effects so far. A script that was stopped has none, and its worker is not used again. */
export type Reply = (Effects & RealmState) | 'stopped'

/** "unreachable" may pass with the network; "unusable" is for good. */
export type Readiness = 'ready' | 'unreachable' | 'unusable'
