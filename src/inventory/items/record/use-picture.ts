import { reactive, type Ref } from 'vue'

import { $api } from '@/frame/requests/http'
import { logFailure } from '@/kit/requests/log'
import { photoWithin, readAttachment } from '@/kit/values/files'
import type { Id } from '@/kit/values/ids'
import { LARGEST_PICTURE, pictureAddress, pictureTooLarge, storedPictureName } from '../picture'
import type { ItemFields } from './item'

export type ItemPictureModel = ReturnType<typeof useItemPicture>

/** The picture of an item. The item refers to a new picture only after it was uploaded. */
export function useItemPicture(form: Ref<ItemFields>) {
  let failure: unknown = null

  /** Whether another item has a picture with this name. Returns false if that cannot be checked. */
  async function isStored(name: string, item: Id | null): Promise<boolean> {
    const params = { name, table_name: 'item', column_name: 'image_url' }
    const mode = { add_edit: item ? 'Edit' : 'Add', mstr_id: item ?? 0 }
    try {
      const answer = await $api.get('validate_tenant_Master', { params: { ...params, ...mode } })
      return Number(answer.data.data) > 0
    } catch (error) {
      logFailure('Name of a picture', error)
      return false
    }
  }

  async function send(file: File, name: string) {
    const body = new FormData()
    body.append('imageupload', file, name)
    await $api.post('image_upload_base_object', body)
  }

  const model = reactive({
    chosen: null as { file: File; name: string } | null,
    /** The content of the chosen picture. */
    preview: '',
    get address(): string {
      return model.preview || (form.value.image_url ? pictureAddress(form.value.image_url) : '')
    },

    /** Returns false if the file is too large. The item then keeps its picture. */
    async choose(photo: File): Promise<boolean> {
      const file = await photoWithin(LARGEST_PICTURE, photo)
      if (pictureTooLarge(file.size)) return false
      model.chosen = { file, name: storedPictureName(file) }
      model.preview = (await readAttachment(file)).content_binary
      return true
    },
    remove() {
      Object.assign(model, { chosen: null, preview: '' })
      Object.assign(form.value, { image_name: null, image_url: null })
    },

    /** Uploads the chosen picture. Never stops a save: `report` throws the error later. */
    async store(item: Id | null) {
      failure = null
      const { chosen } = model
      if (!chosen) return
      try {
        if (!(await isStored(chosen.name, item))) await send(chosen.file, chosen.name)
        Object.assign(form.value, { image_name: chosen.file.name, image_url: chosen.name })
        if (model.chosen === chosen) model.chosen = null
      } catch (error) {
        failure = error
      }
    },
    report() {
      if (failure) throw failure
    },
  })
  return model
}
