// The two ways in which files get into a field. Both end with the file registered, or with the failure shown.
import { device } from '@/device'
import { extensionOf, kindFor, ossUploader, refusalOfFile, tooMany, type UploadLimits } from '@/engines/media'
import { commonApi, type Field, type FormFile } from '@/server'
import { holdMask, noteUpload, refuse } from '@/shell'
import { useMineStore } from '@/store'
import type { FormOptions } from '../formTypes'
import type { Cell } from '../model/cell'
import { limitsOf } from '../model/files'
import { filesOf } from '../model/values'
import type { Form } from '../useForm'

type Take = (file: FormFile) => void

const folderOf = ({ options }: Form) => options.companyId ?? useMineStore().caller.company_id

function uploadThroughLayer(form: Form, limits: UploadLimits, take: Take) {
  return form.tools.value?.upload({
    ...limits,
    company_id: folderOf(form),
    upSuccess(fileName, result) {
      const extension = extensionOf(fileName)
      const named = { title: fileName.slice(0, fileName.length - extension.length), type: extension.slice(1) }
      const registering = commonApi
        .api_file_save(result)
        .then(({ data }) => take({ ...named, id: data.id, url: result.url }))
      form.work.track(registering)
      return registering
    },
  })
}

async function uploadDirectly(
  form: Form,
  limits: UploadLimits,
  take: Take,
  throughPC: NonNullable<FormOptions['throughPC']>,
) {
  const chosen = await device.chooseFiles({ kind: kindFor(limits), count: limits.count })
  const refusals = chosen.map((file) => refusalOfFile(file, limits))
  const accepted = chosen.filter((_, index) => !refusals[index])
  if (accepted.length > limits.count) refusals.push(tooMany(limits))

  async function send(file: File) {
    const uploaded = await ossUploader(file, folderOf(form))
    const { data } = await throughPC({ ...uploaded, file_name: file.name })
    take({ id: data.id, title: file.name, type: extensionOf(uploaded.name).slice(1), url: uploaded.url })
  }

  const mask = holdMask('上传中')
  const uploads = accepted.slice(0, limits.count).map((file) => send(file).finally(noteUpload(file.name)))
  uploads.forEach(form.work.track)
  await Promise.allSettled(uploads)
  mask.release()
  const refusal = refusals.filter(Boolean).at(-1)
  if (refusal) refuse(refusal)
}

/** Lets the user choose files for a field. The cell of a row holds one, which the next replaces. */
export async function addFiles(form: Form, cell: Cell<Field<'File'>>): Promise<void> {
  const limits = cell.place
    ? { ...limitsOf(cell.field, 0), count: 1, initCount: 1 }
    : limitsOf(cell.field, filesOf(cell.value).length)
  const { throughPC } = form.options

  function take(file: FormFile) {
    form.ownFiles.add(file.id)
    cell.set(cell.place ? file : [...filesOf(cell.value), file])
  }

  if (limits.count <= 0) refuse(tooMany(limits))
  else if (throughPC) await uploadDirectly(form, limits, take, throughPC)
  else await uploadThroughLayer(form, limits, take)
}
