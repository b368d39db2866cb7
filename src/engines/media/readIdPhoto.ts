import { commonApi, type IdCard } from '@/server'
import { noteUpload } from '@/shell'
import { redrawPicture } from '@/widgets'

function toBase64(file: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve((reader.result as string).replace(/^.*,/, ''))
    reader.onerror = () => reject(reader.error ?? new Error('The photo cannot be read'))
    reader.readAsDataURL(file)
  })
}

async function read(photo: File): Promise<IdCard> {
  const picture = (await redrawPicture(photo, { fit: 'legible', quality: 0.5 })) ?? photo
  const { data } = await commonApi.api_orcIdCard({ image_base64: await toBase64(picture) })
  const [, ...date] = /^(\d{4})(\d\d)(\d\d)$/.exec(data.birth ?? '') ?? []
  return { ...data, birth: date.join('-') }
}

/** What the server reads on the photo of an ID card. The birthday is "YYYY-MM-DD", or empty if it could not be read. */
export const readIdPhoto = (photo: File) => read(photo).finally(noteUpload(photo.name))
