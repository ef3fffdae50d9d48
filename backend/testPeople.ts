import { pick } from '@/core/copy'

/** Somebody on record, and whoever is typed over them. */
export const known = {
  ...{ name: '沈佳宜', phone: '13612345678', certificateNo: '110101198801014474' },
  ...{ paymentNo: '6222021202007741265', address: '文三路1号' },
}
export const other = { name: '李志强', phone: '13687654321', certificateNo: '110101199003074477' }

/** For every form about a person: each change of who they are, and whether the form still holds the same one. */
export const changes = (
  [
    [[], true],
    [['name'], true],
    [['phone'], true],
    [['certificateNo'], true],
    [['name', 'phone'], false],
    [['name', 'certificateNo'], false],
    [['phone', 'certificateNo'], false],
    [['name', 'phone', 'certificateNo'], false],
  ] as const
).map(([fields, isSame]) => ({ typed: pick<Partial<typeof other>, keyof typeof other>(other, fields), isSame }))
