// The form of a guarantee. The server keeps its values under these signs; the local service reads this list, too.
import type { FormField } from '@/server/types'
import { choice, hidden, picked, required, typed } from '../../engines/forms/model/fieldParts.ts'

const hiddenText = { element: 'Textbox', status: '1', isRequired: '0', ...hidden } as const
const day = { element: 'Data', dataType: 'date', ...picked, ...required } as const
const money = { element: 'Money', unit: '￥', rmb: true, thousandth: true, ...typed, ...required } as const

// prettier-ignore
export const guaranteeFields: readonly FormField[] = [
  { element: 'Caption', id: 'tE2fC3cD2nY', field_sign: 'jibenxinxi', title: '基本信息' },
  { ...hiddenText, id: 'uE3sZ9gD3sR', field_sign: 'fqrid', title: '发起人id', fromId: 'source_user_id' },
  { ...hiddenText, id: 'zL9uK4cY9zP', field_sign: 'fqr', title: '发起人', fromId: 'source_username' },
  { ...hiddenText, id: 'yR3uJ3bJ1sB', field_sign: 'project_sn', title: '项目编号', fromId: 'source_prj_code' },
  {
    ...picked, ...required, element: 'Bringback', id: 'wG0mW9eN9zP', field_sign: 'xiangmumingcheng', title: '项目名称', fromId: 'source_prj_name',
    target: 'project_data',
    relevance: [
      { id: 'yR3uJ3bJ1sB', val: 'project_sn' },
      { id: 'wG0mW9eN9zP', val: 'xiangmumingcheng' },
      { id: 'bE4iX8oE8nA', val: 'jianshedanwei' },
    ],
  },
  {
    ...picked, ...required, element: 'Bringback', id: 'iP9dW6kK9cB', field_sign: 'bhsq_sn', title: '保函申请单',
    target: 'guarantee_apply',
    relevance: [
      { id: 'yR3uJ3bJ1sB', val: 'project_sn' },
      { id: 'wG0mW9eN9zP', val: 'xiangmumingcheng' },
      { id: 'bE4iX8oE8nA', val: 'jianshedanwei' },
      { id: 'sN0vO8wJ2vD', val: 'baohanleixing' },
      { id: 'qY7fZ3mU0wB', val: 'baozhengjinbili' },
      { id: 'cO1tP2pT8dP', val: 'shouxufeibili' },
      { id: 'jO1bQ5gR8bD', val: 'baozhengjinjine' },
      { id: 'lF8xF9hH4jN', val: 'shouxufeijine' },
      { id: 'vZ7lK5rT0zR', val: 'qishu' },
      { id: 'iP9dW6kK9cB', val: 'bhsq_sn' },
      { id: 'gG8eD1bR3lI', val: 'youxiaoqixian' },
      { id: 'jN1qW2eG4fY', val: 'zhidingbanliyinxing' },
      { id: 'gR3vH5dL4kB', val: 'biaozhungeshi' },
      { id: 'qB5uC4cY7nD', val: 'bhsq_id' },
      { id: 'aG8vQ8mQ4nV', val: 'baohanjine' },
    ],
  },
  { ...hiddenText, id: 'qB5uC4cY7nD', field_sign: 'bhsq_id', title: '保函申请单id' },
  { ...choice, id: 'sN0vO8wJ2vD', field_sign: 'baohanleixing', title: '保函类型', code: 'guarantee_type' },
  { ...money, status: 0, id: 'aG8vQ8mQ4nV', field_sign: 'baohanjine', title: '保函金额', prompt: '自动带回' },
  { ...typed, ...required, element: 'Textbox', id: 'bE4iX8oE8nA', field_sign: 'jianshedanwei', title: '建设单位', fromId: 'source_build' },
  { ...picked, ...required, element: 'Choice', type: 'single', id: 'gR3vH5dL4kB', field_sign: 'biaozhungeshi', title: '标准格式', code: 'standard', option: ['是', '否'] },
  { ...day, id: 'gG8eD1bR3lI', field_sign: 'youxiaoqixian', title: '有效期限' },
  { ...choice, id: 'jN1qW2eG4fY', field_sign: 'zhidingbanliyinxing', title: '指定办理银行', code: 'bank_type' },
  { element: 'Caption', id: 'uL8nV0rA9eO', field_sign: 'banlixinxi', title: '办理信息' },
  { ...typed, ...required, element: 'Textbox', id: 'eW8rD6nM8vG', field_sign: 'baohanmingcheng', title: '保函银行名称' },
  { ...typed, ...required, element: 'Textbox', id: 'bQ4cK9lL8sT', field_sign: 'baohanbianhao', title: '保函编号' },
  { ...day, id: 'bO8hN0iL4uK', field_sign: 'kailiriqi', title: '开立日期' },
  { ...day, id: 'oR8xD3lI9kY', field_sign: 'jiezhiriqi', title: '截止日期' },
  { ...day, id: 'mF1wE6uS2sL', field_sign: 'tixingriqi', title: '提醒日期' },
  // Shows a summary of the five fees below, until the user unfolds them.
  { element: 'slot', id: 'nR1hL2wB7uM', field_sign: '', title: '扣取费用', status: '0' },
  { ...typed, ...required, ...hidden, element: 'Num', id: 'qY7fZ3mU0wB', field_sign: 'baozhengjinbili', title: '扣取保证金比例', suffix: '%' },
  { ...typed, ...required, ...hidden, element: 'Num', id: 'cO1tP2pT8dP', field_sign: 'shouxufeibili', title: '手续费比例', suffix: '%' },
  { ...typed, ...required, ...hidden, element: 'Num', id: 'vZ7lK5rT0zR', field_sign: 'qishu', title: '期数', suffix: '期' },
  { ...money, ...hidden, id: 'jO1bQ5gR8bD', field_sign: 'baozhengjinjine', title: '扣取保证金' },
  { ...money, ...hidden, id: 'lF8xF9hH4jN', field_sign: 'shouxufeijine', title: '扣取手续费' },
  { ...money, id: 'aS9jU0jY3hO', field_sign: 'zhifujine', title: '支付金额' },
]
