import {
  field,
  lines,
  projectFields,
  readers,
  required,
  single,
  starterFields,
  type ServedForm,
} from './fields.ts'

/** What a round of the site has found. Whoever has put it right replies on its card. */
export const inspection: ServedForm = {
  app_type: 1,
  table_field: [
    ...starterFields,
    ...projectFields(),
    field('Textbox', 'wenti', '发现问题', required),
    field('Textbox', 'buwei', '所在部位'),
    field('Choice', 'leixing', '问题类型', single(['安全', '质量'])),
    field('Choice', 'dengji', '隐患等级', single(['一般', '较大', '重大'])),
    field('Data', 'qixian', '整改期限', { dataType: 'date' }),
    field('File', 'zhaopian', '现场照片', { onlyPictures: true }),
  ],
  head: {
    field_main_title: '#wenti#',
    field_url: [{ id: 'zhaopian' }],
    ...lines({ buwei: '部位', qixian: '期限' }),
  },
  searchedBy: ['wenti', 'dengji', 'qixian'],
  flow: [readers('inspection_copy', ['工长'])],
  reply_title: '整改回复',
}
