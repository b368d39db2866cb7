import type { ImportTemplate } from '@/server/types'

const wording = (name: string, button: string, desc: string) => ({ name, button, desc })

/** What an import can begin with. A type without templates is not offered. */
export const TEMPLATES: ImportTemplate[] = [
  {
    type: 'residence',
    title: '住宅',
    method: wording('户型', '增加户型', '请先增加本项目的户型，如“A户型”'),
    postion: wording('楼栋', '增加楼栋', '请增加楼栋，并填写单元、楼层和每户的户型'),
    template: [
      {
        templateType: 'residence_main',
        templateName: '主体及二次结构',
        templateItemize: ['模板工程', '钢筋工程', '混凝土浇筑', '砌体工程', '构造柱及圈梁', '水电预埋'],
      },
      {
        templateType: 'residence_fitting',
        templateName: '精装修',
        templateItemize: ['水电改造', '防水工程', '抹灰工程', '地砖铺贴', '墙面涂料', '门窗安装', '洁具安装'],
      },
    ],
  },
  { type: 'hotel', title: '酒店', method: wording('', '', ''), postion: wording('', '', ''), template: [] },
  {
    type: 'hospital',
    title: '医院',
    method: wording('', '', ''),
    postion: wording('', '', ''),
    template: [],
  },
  {
    type: 'custom',
    title: '自定义',
    method: wording('分类', '增加分类', '请先增加部位的分类，如“室外工程”'),
    postion: wording('部位', '增加部位', '请增加部位，并选择分类'),
    template: [
      {
        templateType: 'custom_common',
        templateName: '通用工程',
        templateItemize: ['土方开挖', '基础工程', '主体结构', '装饰装修', '设备安装'],
      },
    ],
  },
]
