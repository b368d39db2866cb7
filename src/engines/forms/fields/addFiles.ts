// The two ways in which files get into a field. Both end with the file registered, or with the failure shown.
import { device } from '@/device'
import { extensionOf, filesOf, kindFor, ossUploader, refusalOfFile, tooMany } from '@/engines/media'
import type { FailedUploads, UploadLimits, UploadRequest } from '@/engines/media'
import { commonApi, type Field, type FormFile } from '@/server'
import { holdMask, noteUpload, refuse } from '@/shell'
import { useMineStore } from '@/store'
import type { FormOptions } from '../formTypes'
import type { Cell } from '../model/cell'
import { limitsOf } from '../model/files'
import type { FormInside } from '../useForm'

type Take = (file: FormFile) => void

const folderOf = ({ options }: FormInside) => options.companyId ?? useMineStore().caller.company_id

interface Upload {
  form: FormInside
  limits: UploadLimits
  take: Take
  failed: FailedUploads
  /** Files whose upload has failed before. Without them, the user chooses files. */
  again?: readonly File[]
}

function uploadThroughLayer({ form, limits, take, failed, again }: Upload) {
  const request: UploadRequest = {
    ...limits,
    company_id: folderOf(form),
    keepFailed: failed.add,
    upSuccess(file, result) {
      const extension = extensionOf(file.name)
      const title = file.name.slice(0, file.name.length - extension.length)
      const registering = commonApi.api_file_save(result).then(({ data }) => {
        failed.drop(file)
        take({ title, type: extension.slice(1), id: data.id, url: result.url })
      })
      form.work.track(registering)
      return registering
    },
  }
  return form.host.value?.upload(request, again)
}

async function uploadDirectly(
  { form, limits, take, failed, again }: Upload,
  throughPC: NonNullable<FormOptions['throughPC']>,
) {
  const chosen = again ?? (await device.chooseFiles({ kind: kindFor(limits), count: limits.count }))
  const refusals = chosen.map((file) => refusalOfFile(file, limits))
  const accepted = chosen.filter((_, index) => !refusals[index])
  if (accepted.length > limits.count) refusals.push(tooMany(limits))

  async function send(file: File) {
    failed.drop(file)
    try {
      const uploaded = await ossUploader(file, folderOf(form))
      const { data } = await throughPC({ ...uploaded, file_name: file.name })
      take({ id: data.id, title: file.name, type: extensionOf(uploaded.name).slice(1), url: uploaded.url })
    } catch (error) {
      failed.add(file)
      throw error
    }
  }

  const mask = holdMask('上传中')
  const uploads = accepted.slice(0, limits.count).map((file) => send(file).finally(noteUpload(file.name)))
  for (const upload of uploads) form.work.track(upload)
  await Promise.allSettled(uploads)
  mask.release()
  const refusal = refusals.filter(Boolean).at(-1)
  if (refusal) refuse(refusal)
}

/** Uploads files into a field. The cell of a row holds only one file, which the next one replaces. */
export async function addFiles(
  form: FormInside,
  cell: Cell<Field<'File'>>,
  failed: FailedUploads,
  again?: readonly File[],
): Promise<void> {
  const limits = cell.place
    ? { ...limitsOf(cell.field, 0), count: 1, initCount: 1 }
    : limitsOf(cell.field, filesOf(cell.value).length)
  const { throughPC } = form.options

  function take(file: FormFile) {
    form.ownFiles.add(file.id)
    if (cell.place) failed.files.value = []
    cell.enter(cell.place ? file : [...filesOf(cell.value), file])
  }

  const upload = { form, limits, take, failed, again }
  if (limits.count < (again?.length ?? 1)) {
    refuse(tooMany(limits))
    if (again) failed.add(...again)
  } else if (throughPC) await uploadDirectly(upload, throughPC)
  else await uploadThroughLayer(upload)
}
