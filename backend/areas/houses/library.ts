/*
 * Serves the library of reusable picture groups, which belong either to the platform or to one
 * company. Listing, viewing, editing and removing start from groupsOf, which limits what the
 * caller can see. Adding and editing go through readGroup, which checks the right to write and
 * turns the sent files into stored pictures; removal makes that check itself. Results for display
 * are shaped by toView.
 */
import {
  pictureLibraryAdd,
  pictureLibraryEdit,
  pictureLibraryLableList,
  pictureLibraryList,
  pictureLibraryRemove,
  pictureLibraryView,
  type PictureGroupForm,
} from '@/areas/houses/api/pictures'
import { Library, PLATFORM_TENANT } from '@/areas/houses/codes'
import { answer, fail, type Context } from '../../context'
import { dictionaryEntries } from '../../core/dictionaries'
import { is, isAmong, page } from '../../queries'
import { picturesOf } from './cells'
import type { PictureGroup } from './model'
import { toPictures } from './pictures'

/** Some filters count decorations from the best down; the dictionary lists them from the barest up. */
export const decorations = dictionaryEntries('decoration')
  .map(({ id }) => id)
  .toReversed()

/**
 * Platform groups are visible to each company, other groups only to the company that owns them.
 * Lookups by id go through this filter too, so another company's own group is answered with the
 * same 404 as a deleted one.
 */
const groupsOf = ({ store, me }: Context, type?: number) =>
  store.houses.pictureGroups
    .all()
    .filter(group => group.type === Library.platform || group.tenantId === me.enterprise.tenantId)
    .filter(group => is(type, group.type))

const findGroup = (context: Context, id: string) =>
  groupsOf(context).find(group => group.id === id) ?? fail('图片组不存在或已删除', 404)

/**
 * Seeing a platform group does not give the right to change it: only the platform's own tenant
 * may.
 */
function requireKeeper({ me }: Context, type: number): void {
  if (type === Library.platform && me.enterprise.tenantId !== PLATFORM_TENANT) fail('平台素材不可修改')
}

/**
 * Builds the complete record for both adding and editing. The owner is taken from the signed-in
 * company, not from the form, and the right is checked before the pictures are read.
 */
function readGroup(context: Context, form: PictureGroupForm, id: string): PictureGroup {
  const { alias = '', type, houseType, rooms, decorationTypeId, lableList = [] } = form
  requireKeeper(context, type)
  // Covers a missing list as well as an empty one, so a stored group has at least one picture.
  if (!form.pictureList?.length) fail('请上传图片')
  const pictures = toPictures(context.store, form.pictureList)
  return {
    id,
    tenantId: context.me.enterprise.tenantId,
    alias,
    type,
    houseType,
    rooms,
    decorationTypeId,
    lableList,
    pictures,
  }
}

function toView(
  { store }: Context,
  { id, alias, houseType, rooms, decorationTypeId, lableList, pictures }: PictureGroup,
) {
  // The order of the pictures carries meaning: the first becomes the cover, the rest follow.
  const [coverPicture, ...otherPictureList] = picturesOf(store, pictures)
  return { id, alias, houseType, rooms, decorationTypeId, lableList, coverPicture, otherPictureList }
}

export const libraryHandlers = [
  answer(pictureLibraryList, (query, context) => {
    // Decorations are filtered by position, counted from 1 at the best. If the dictionary lists a,
    // b, c, the reversed list is c, b, a, so c counts as 1 and a as 3; a group with no decoration
    // or an unknown one counts as 0. The keyword may match the alias or a label, and a missing
    // keyword matches each group.
    const groups = groupsOf(context, query.type).filter(
      group =>
        isAmong(query.houseTypeList, group.houseType) &&
        isAmong(query.roomsList, group.rooms) &&
        isAmong(query.decorationTypeList, decorations.indexOf(group.decorationTypeId ?? '') + 1) &&
        [group.alias, ...group.lableList].some(text => text.includes(query.fuzzyKeyword ?? '')),
    )
    // The filter above made a new array, so reversing it in place does not disturb the table.
    return page(
      groups.reverse().map(group => toView(context, group)),
      query,
    )
  }),

  answer(pictureLibraryView, ({ id }, context) => toView(context, findGroup(context, id))),

  answer(pictureLibraryLableList, ({ type, fuzzyKeyword = '' }, context) =>
    [...new Set(groupsOf(context, type).flatMap(({ lableList }) => lableList))].filter(label =>
      label.includes(fuzzyKeyword),
    ),
  ),

  answer(
    pictureLibraryAdd,
    (form, context) => void context.store.houses.pictureGroups.add(readGroup(context, form, context.store.newId())),
  ),

  answer(pictureLibraryEdit, (form, context) => {
    const group = findGroup(context, form.id)
    // The stored type overrides the one in the form, so an edit cannot move a group between
    // platform and company, and the right is checked against what the group really is. Assigning
    // onto the existing object keeps it in the table; optional fields missing from the form are
    // overwritten with undefined.
    Object.assign(group, readGroup(context, { ...form, type: group.type }, group.id))
  }),

  answer(pictureLibraryRemove, ({ id }, context) => {
    const group = findGroup(context, id)
    // readGroup does not run on removal, so its check has to be made here.
    requireKeeper(context, group.type)
    context.store.houses.pictureGroups.remove(group)
  }),
]
