import { regexRuleFn } from '@/lib'
import type { CompanyField, CompanyForm, CompanyInfo, CompanyScale, Division } from '@/server'
import { siteText } from '@/widgets'

interface FieldRule {
  tip: string
  placeholder?: string
  /** For a new company, the field may stay empty and is not checked. */
  isOptionalAtFirst?: true
  regex?: RegExp
  failure?: string
}

const CODE_LETTER = '[0-9A-HJ-NP-RT-UW-Y]'

/** In the order in which they are shown and checked. */
export const FIELDS: Record<CompanyField, FieldRule> = {
  name: {
    tip: '企业名称',
    placeholder: '名称长度为3-20个字符',
    regex: /^.{3,20}$/,
    failure: '企业名称长度必须为3-20个字符',
  },
  legal_person: {
    tip: '法人姓名',
    placeholder: '姓名长度需要大于等于2个字符',
    regex: /^.{2,10}$/,
    failure: '法人姓名长度必须为2-10个字符',
  },
  legal_number: {
    tip: '法人身份证号',
    isOptionalAtFirst: true,
    regex: regexRuleFn('idCard')?.regex,
    failure: '身份证号码不合法',
  },
  credit_code: {
    tip: '营业执照信用码',
    isOptionalAtFirst: true,
    regex: new RegExp(`^${CODE_LETTER}{2}\\d{6}${CODE_LETTER}{10}$`),
    failure: '营业执照信用码不合法',
  },
  scale_id: { tip: '公司规模' },
  site_data: { tip: '公司地址' },
  address: { tip: '详细地址' },
}

export const FIELD_NAMES = Object.keys(FIELDS) as CompanyField[]

export const isRequired = (field: CompanyField, isNew: boolean) => !isNew || !FIELDS[field].isOptionalAtFirst

export const showName = ({ name, min, max }: CompanyScale) => `${name}(${min}人~${max}人)`

/** Fills the form with what the server has stored. Give an empty object for an empty form. */
export function formOf(
  stored: CompanyInfo & { site_data?: Division[] },
  scales: readonly CompanyScale[],
): CompanyForm {
  const scaleId = stored.scale_id ?? stored.scale?.scale_id
  const levels = (['province', 'city', 'area'] as const).map((level) => ({
    code: stored[`${level}_code`] ?? '',
    name: stored[level] ?? '',
  }))
  return {
    id: stored.id || undefined,
    name: stored.name ?? '',
    legal_person: stored.legal_person ?? '',
    legal_number: stored.legal_number ?? '',
    credit_code: stored.credit_code ?? '',
    scale_id: (scales.find(({ id }) => id === scaleId) ?? scales[0])?.id ?? '',
    site_data: stored.site_data ?? (stored.province ? levels : []),
    address: stored.address ?? '',
    logo: stored.logo ?? '',
    business_license: stored.business_license ?? [],
  }
}

export function showTextOf(form: CompanyForm, scales: readonly CompanyScale[]): Record<CompanyField, string> {
  const { name, legal_person, legal_number, credit_code, address } = form
  const scale = scales.find(({ id }) => id === form.scale_id)
  const chosen = { scale_id: scale ? showName(scale) : '', site_data: siteText(form.site_data) }
  return { name, legal_person, legal_number, credit_code, address, ...chosen }
}

export function firstFault(form: CompanyForm, isNew: boolean): string | undefined {
  for (const field of FIELD_NAMES.filter((name) => isRequired(name, isNew))) {
    const { tip, regex, failure } = FIELDS[field]
    if (form[field].length === 0) return `${field === 'site_data' ? '请选择' : '请填写'}${tip}`
    if (field !== 'site_data' && regex && !regex.test(form[field])) return failure
  }
  return undefined
}
