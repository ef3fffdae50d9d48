import { listEnableDictByLable, listFeeSubjectWithoutRentalFee } from '@/core/api/dictionaries'

/** Which fee subjects are offered. */
export interface SubjectChoice {
  withoutRent?: boolean
  /** Shown, but not to be chosen. */
  disabled?: readonly string[]
  hidden?: readonly string[]
  /** Nothing else is offered. */
  only?: readonly string[]
}

export async function askSubjects({ withoutRent, only }: SubjectChoice) {
  const reply = await (withoutRent ? listFeeSubjectWithoutRentalFee() : listEnableDictByLable({ lable: 'FEESUBJECT' }))
  if (!only) return reply
  const data = reply.data?.map(group => ({ ...group, metaList: group.metaList.filter(({ id }) => only.includes(id)) }))
  return { ...reply, data }
}
