import { onScopeDispose, ref } from 'vue'
import { projectApi, type ImportBatch } from '@/server'
import { noteOutdated, useOwnPage } from '@/shell'
import { warn, warnOfFailure } from './warnings'

const TICK = 50
const FAILED =
  '提交导入数据失败，请重新提交\n重新提交将替换该项目的全部部位，其他人在此期间上报的进度也会被清除。'
const INCOMPLETE = '导入未完成，部分数据尚未提交，请重新导入'

/** Sends the batches one by one and shows the progress. Once the user has left the page, no more batches are sent. */
export function useImportUpload() {
  const { isOpen } = useOwnPage()
  const percent = ref(0)
  const isUploading = ref(false)
  let ticker: ReturnType<typeof setInterval> | undefined

  /** Moves the progress slowly while a batch is sent, since nobody knows how much of the batch has arrived. */
  function creepTo(end: number, step: number) {
    ticker = setInterval(() => {
      if (percent.value < end) percent.value += step
    }, TICK)
  }

  async function sendAll(batches: readonly ImportBatch[]): Promise<void> {
    const share = Math.floor(100 / batches.length)
    for (const batch of batches) {
      if (!isOpen()) {
        void warn(INCOMPLETE, '提示')
        return
      }
      const end = batch.batch * share
      creepTo(end, Math.max(Math.floor(share / 20), 1))
      await projectApi.updateProjectProgressData(batch).finally(() => clearInterval(ticker))
      percent.value = end
    }
    percent.value = 100
  }

  /** True if all batches have arrived. Otherwise, the user has seen a warning or has left the page. */
  async function upload(batches: readonly ImportBatch[]): Promise<boolean> {
    percent.value = 0
    isUploading.value = true
    try {
      await sendAll(batches)
      return isOpen()
    } catch (error) {
      isUploading.value = false
      await warnOfFailure(error, isOpen() ? FAILED : INCOMPLETE, '提示')
      return false
    } finally {
      if (!isOpen()) noteOutdated()
    }
  }

  onScopeDispose(() => clearInterval(ticker))
  return { percent, isUploading, upload }
}
