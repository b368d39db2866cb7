import { computed, markRaw, nextTick, onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { device } from '@/device'
import { debounce } from '@/lib'
import { reportUnhandled } from '@/server'
import { showToast } from '@/shell'
import { kindFor, refusalOf, type UploadLimits } from './fileKinds'
import { UPLOAD_FAILED } from './ossUploader'
import { takeTurns } from './takeTurns'
import { prepareUpload, uploadInParts, type LocalUploadResult } from './uploadInParts'
import { noteUnsent } from './useFailedFiles'

export interface UploadRequest extends UploadLimits {
  company_id: string
  /** Called for each file that has arrived. The field registers the file. */
  upSuccess: (file: File, result: LocalUploadResult) => Promise<unknown>
  /** Gets the files that could not be sent. To try again, call `upload` with them. */
  keepFailed: (...files: File[]) => unknown
}

interface Transfer {
  file: File
  state: 'running' | 'done' | 'failed'
  fraction: number
}

/** One opening of the layer. When the layer closes, `closing` ends the uploads. */
interface Opening extends UploadRequest {
  closing: AbortController
  inTurn: ReturnType<typeof takeTurns>
}

const SUCCESS_PAUSE = 1000

export function useUploadLayer() {
  const opening = shallowRef<Opening>()
  const transfers = ref<Transfer[]>([])
  const isFinished = ref(false)

  const isUploading = computed(() => Boolean(opening.value) && transfers.value.some(isIn('running')))
  const percent = computed(() => {
    const sum = (amount: (transfer: Transfer) => number) =>
      transfers.value.reduce(
        (total, transfer) => total + (transfer.state === 'failed' ? 0 : amount(transfer)),
        0,
      )
    return Math.floor(
      (100 * sum(({ file, fraction }) => file.size * fraction)) / (sum(({ file }) => file.size) || 1),
    )
  })

  const closeSoon = debounce(close, SUCCESS_PAUSE)

  function close(): void {
    if (isUploading.value) showToast('已取消上传')
    closeSoon.cancel()
    opening.value?.closing.abort()
    opening.value = undefined
  }

  async function send(file: File, { company_id, upSuccess, inTurn, closing: { signal } }: Opening) {
    const transfer = reactive<Transfer>({ file: markRaw(file), state: 'running', fraction: 0 })
    transfers.value.push(transfer)
    const onProgress = (fraction: number) => void (transfer.fraction = fraction)
    const uploading = inTurn(() => uploadInParts(file, company_id, { signal, onProgress }))
    const result = await uploading.catch(() => undefined)
    if (signal.aborted) return
    if (!result) showToast(UPLOAD_FAILED)
    transfer.state = result && (await hasEndedWell(upSuccess(file, result))) ? 'done' : 'failed'
  }

  async function choose(): Promise<void> {
    const current = opening.value
    if (!current) return
    prepareUpload()
    const files = await device.chooseFiles({ kind: kindFor(current), count: current.count })
    if (files.length === 0 || opening.value !== current) return

    const refusal = refusalOf(files, current)
    if (refusal) {
      showToast(refusal, { duration: 3000 })
      return
    }
    await sendAll(files, current)
  }

  async function sendAll(files: readonly File[], current: Opening): Promise<void> {
    await Promise.all(files.map((file) => send(file, current)))
    if (opening.value !== current) return
    const failed = transfers.value.filter(isIn('failed')).map(({ file }) => file)
    if (failed.length > 0) {
      current.keepFailed(...failed)
      close()
    } else {
      isFinished.value = true
      closeSoon()
    }
  }

  /** Opens the layer and, with the same tap, the chooser, unless there are files already. */
  async function upload(request: UploadRequest, files?: readonly File[]): Promise<void> {
    if (isFinished.value) close()
    if (opening.value) return
    const current = { ...request, closing: new AbortController(), inTurn: takeTurns() }
    opening.value = current
    transfers.value = []
    isFinished.value = false
    if (files) return sendAll(files, current)
    // Draws the layer first. If the phone asks something before the chooser opens, that must lie above the layer.
    await nextTick()
    await choose()
  }

  onScopeDispose(close)

  const unsent = () => transfers.value.filter(({ state }) => state !== 'done').map(({ file }) => file)
  // One that has failed is kept only when the others have ended, too.
  noteUnsent(() => (opening.value ? unsent() : []))

  /** Back may be a slip, so the files are kept for another try. The layer's own button drops them. */
  function leave(): void {
    opening.value?.keepFailed(...unsent())
    close()
  }

  const isShown = computed({ get: () => opening.value !== undefined, set: leave })
  return { isShown, transfers, percent, isUploading, isFinished, upload, choose, close }
}

const hasEndedWell = (work: Promise<unknown>) =>
  work.then(
    () => true,
    (error: unknown) => {
      reportUnhandled(error)
      return false
    },
  )

function isIn(state: Transfer['state']) {
  return (transfer: Transfer) => transfer.state === state
}
