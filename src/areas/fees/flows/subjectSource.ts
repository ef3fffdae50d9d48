import { listEnableDictByLable, listFeeSubjectWithoutRentalFee } from '@/core/api/dictionaries'

/** Which fee subjects are offered. */
export interface SubjectChoice {
  withoutRent?: boolean
  /** Shown, but not to be chosen. */
  disabled?: readonly string[]
  hidden?: readonly string[]
}

export const askSubjects = ({ withoutRent }: SubjectChoice) =>
  withoutRent ? listFeeSubjectWithoutRentalFee() : listEnableDictByLable({ lable: 'FEESUBJECT' })
