import { computed, nextTick, onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { device } from '@/device'
import { debounce } from '@/lib'
import { reportUnhandled } from '@/server'
import { noteUpload, showToast } from '@/shell'
import { kindFor, refusalOf, type UploadLimits } from './fileKinds'
import { UPLOAD_FAILED } from './ossUploader'
import { uploadInParts, type LocalUploadResult } from './uploadInParts'

export interface UploadRequest extends UploadLimits {
  company_id: string
  /** Once for each file that has arrived. The field registers it. */
  upSuccess: (fileName: string, result: LocalUploadResult) => Promise<unknown>
}

export interface Transfer {
  name: string
  size: number
  state: 'running' | 'done' | 'failed'
  fraction: number
}

/** One opening of the layer. Whatever it started ends with it. */
interface Opening extends UploadRequest {
  closing: AbortController
}

const SUCCESS_PAUSE = 1000

/** The state and the actions of `UploadLayer`. */
export function useUploadLayer() {
  const opening = shallowRef<Opening>()
  /** The files that have arrived, and those of the last choice. */
  const transfers = ref<Transfer[]>([])
  const isFinished = ref(false)

  const isUploading = computed(() => Boolean(opening.value) && transfers.value.some(isIn('running')))
  const percent = computed(() => {
    const sum = (amount: (transfer: Transfer) => number) =>
      transfers.value.reduce(
        (total, transfer) => total + (transfer.state === 'failed' ? 0 : amount(transfer)),
        0,
      )
    return Math.floor((100 * sum(({ size, fraction }) => size * fraction)) / (sum(({ size }) => size) || 1))
  })

  const closeSoon = debounce(close, SUCCESS_PAUSE)

  function close(): void {
    if (isUploading.value) showToast('已取消上传')
    closeSoon.cancel()
    opening.value?.closing.abort()
    opening.value = undefined
  }

  async function send(file: File, { company_id, upSuccess, closing: { signal } }: Opening): Promise<void> {
    const transfer = reactive<Transfer>({ name: file.name, size: file.size, state: 'running', fraction: 0 })
    transfers.value.push(transfer)
    const onProgress = (fraction: number) => void (transfer.fraction = fraction)
    const result = await uploadInParts(file, company_id, { signal, onProgress }).catch(() => undefined)
    if (signal.aborted) return
    if (!result) showToast(UPLOAD_FAILED)
    transfer.state = result && (await hasEndedWell(upSuccess(file.name, result))) ? 'done' : 'failed'
  }

  async function choose(): Promise<void> {
    const current = opening.value
    if (!current) return
    const arrived = transfers.value.filter(isIn('done'))
    const count = current.count - arrived.length
    const files = await device.chooseFiles({ kind: kindFor(current), count })
    if (files.length === 0 || opening.value !== current) return

    const refusal = refusalOf(files, { ...current, count })
    if (refusal) {
      showToast(refusal, { duration: 3000 })
      return
    }
    transfers.value = arrived
    await Promise.all(files.map((file) => send(file, current).finally(noteUpload(file.name))))
    if (opening.value === current && transfers.value.every(isIn('done'))) {
      isFinished.value = true
      closeSoon()
    }
  }

  /** Opens the layer and, with the same tap, the chooser. */
  async function upload(request: UploadRequest): Promise<void> {
    if (opening.value) return
    opening.value = { ...request, closing: new AbortController() }
    transfers.value = []
    isFinished.value = false
    // A phone may ask something first, and that must lie above the layer.
    await nextTick()
    await choose()
  }

  onScopeDispose(close)

  const isShown = computed({ get: () => opening.value !== undefined, set: close })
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
