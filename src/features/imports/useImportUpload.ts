import { onScopeDispose, ref } from 'vue'
import { isLost, projectApi, type ImportBatch } from '@/server'
import { inBackground, noteOutdated, useOwnPage } from '@/shell'
import { warn, warnOfFailure } from './warnings'

const TICK = 50
const FAILED =
  '提交导入数据失败，请重新提交\n重新提交将替换该项目的全部部位，其他人在此期间上报的进度也会被清除。'
const INCOMPLETE = '导入未完成，部分数据尚未提交，请重新导入'

/** The ids of the parts that have the name of the batch, or lie in the building with that name. */
async function fetchIds({ project_sn, data: [{ title: area_name }] }: ImportBatch): Promise<string[]> {
  const search = { area_name, area_second: '', area_third: [], area_type: [] }
  const { data: parts } = await projectApi.api_get_data_by_condition({ project_sn, search })
  return parts.map(({ id }) => id)
}

/** A batch has arrived, too, if its answer is lost and the server has parts of it that are not among the `former` ones. */
async function send(batch: ImportBatch, former?: readonly string[]): Promise<void> {
  try {
    await projectApi.updateProjectProgressData(batch)
  } catch (error) {
    const present = isLost(error) ? await inBackground(() => fetchIds(batch)).catch(() => []) : []
    if (!present.some((id) => former?.includes(id) === false)) throw error
  }
}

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
    let former: string[] | undefined
    for (const batch of batches) {
      // The first batch replaces all parts of the project. So a part with one of these ids is not from this import.
      former ??= await inBackground(() => fetchIds(batch)).catch(() => undefined)
      if (!isOpen()) {
        void warn(INCOMPLETE, '提示')
        return
      }
      const end = batch.batch * share
      creepTo(end, Math.max(Math.floor(share / 20), 1))
      await send(batch, former).finally(() => clearInterval(ticker))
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
