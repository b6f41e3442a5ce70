/*
 * Shows the catalogue to a phone and puts on what its user picks. A choice ends as one attribute
 * of the user, after which the card is sent anew.
 */
import { changeUserAttribute } from '../../accounts/users.ts'
import { refuseUnless } from '../../refusal.ts'
import type { Connection } from '../../socket/connection.ts'
import { isPictureAddress } from '../body.ts'
import { attributeOf, calm, catalogue, itemNamed } from './dress-up-catalogue.ts'
import { tellCard } from './rewards.ts'

export const listDressUp = ({ origin }: Connection) => ({
  category: catalogue.map(({ items, ...category }) => ({
    ...category,
    items: items.map(({ id, name, picture, upload }) => ({
      id,
      name,
      image_url: origin + picture,
      attribute: JSON.stringify(upload ? { UploadConfig: upload } : {}),
    })),
  })),
})

export interface Choice {
  dress_up_id: string
  custom_value?: string
}

/**
 * The attribute follows from the item itself, so no category is needed from the phone. A
 * custom_value counts only for items that take an upload.
 */
export function applyDressUp({ server, userId, origin }: Connection, { dress_up_id, custom_value = '' }: Choice) {
  const attribute = attributeOf(dress_up_id)
  refuseUnless(attribute, '没有这件装扮')
  const item = itemNamed(dress_up_id)
  // Uses ?? and not ||, so that an empty worn value is stored as it is and doesn't fall back to
  // the picture.
  const worn = item.upload ? ownPicture(custom_value) : (item.worn ?? origin + item.picture)
  changeUserAttribute(server, userId, { [attribute]: worn })
  return tellCard(server, userId)
}

function ownPicture(address: string) {
  refuseUnless(isPictureAddress(address), '图片地址错误')
  // An address that has a query already is continued with an ampersand: photo.jpg?v=2 becomes
  // photo.jpg?v=2&alpha=0.6 and so on.
  return address + (address.includes('?') ? calm.replace('?', '&') : calm)
}
